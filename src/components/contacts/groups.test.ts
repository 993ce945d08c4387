/*
 * Checks how a name gets its initial, with the real reading library, and how an address book
 * becomes lettered groups.
 */
import { pinyin } from 'pinyin-pro'
import { expect, it } from 'vitest'
import { groupContacts } from './groups'
import { initialOf } from './initial'

it('knows the initial of a name', () => {
  const names = ['林小满', '曾老师', '单雄信', 'amy', ' ', '10086', '😀笑', '重庆火锅']
  expect(names.map((name) => initialOf(pinyin, name.trim()))).toEqual(['L', 'Z', 'S', 'A', '', '1', '😀', 'C'])
})

it('lists every number once, under the initial of its name', () => {
  const contacts = [
    { name: '陈一', phones: ['1', '2'] },
    { name: ' 陈一 ', phones: ['1'] },
    { name: '', phones: ['3'] },
    { name: 'Zoe', phones: [] },
    { name: '10086', phones: ['4'] },
    { name: '曹二', phones: ['5'] },
  ]
  const list = (hashFirst: boolean) =>
    groupContacts(contacts, (name) => initialOf(pinyin, name), hashFirst).map(({ id, data }) => [
      id,
      data.map(({ text }) => text),
    ])
  // The nameless contact's text is just "3", and "10086" with number 4 gives "100864". The second
  // 陈一 is trimmed to the same text, "陈一1", and drops out.
  const hash = ['hash', ['3', '100864']]
  const c = ['C', ['曹二5', '陈一1', '陈一2']]
  expect(list(true)).toEqual([hash, c])
  expect(list(false)).toEqual([c, hash])
})
