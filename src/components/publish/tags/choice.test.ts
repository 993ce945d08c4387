/*
 * Checks how a comma-separated text of names becomes tags, and how a tap changes the choice. An
 * own tag and a system tag share the name 安静, since a name alone does not tell the two apart.
 */
import { expect, it } from 'vitest'
import { chosenBefore, toggled, type Tag } from './choice'

const own = [{ id: '1', name: '带伞' }, { id: '2', name: '安静' }]
const groups = [{ name: '氛围', children: [{ name: '轻松' }, { name: '安静' }] }]
const tag = (name: string, kind: Tag['kind'] = 'system'): Tag => ({ name, kind })

it('finds what was chosen before, own tags first; unknown names are dropped', () => {
  const names = (text: string) => chosenBefore(text, own, groups).map(({ name, kind }) => `${kind} ${name}`)
  expect(names('轻松,没有了,带伞')).toEqual(['custom 带伞', 'system 轻松'])
  expect(names('安静')).toEqual(['custom 安静'])
  // The own tag uses up the first 安静, which leaves the second for the system tag.
  expect(names('安静,安静')).toEqual(['custom 安静', 'system 安静'])
  expect(names('')).toEqual([])
})

it('keeps what other people have chosen from their own', () => {
  const names = (text: string) => chosenBefore(text, own, groups, true).map(({ name, kind }) => `${kind} ${name}`)
  // The spare 带伞 equals a tag already found, and the repeated 别人的 counts once.
  expect(names('别人的,轻松,带伞,带伞,别人的')).toEqual(['custom 带伞', 'system 轻松', 'custom 别人的'])
})

it('takes a tag back or adds it while there is room', () => {
  const chosen = [tag('轻松'), tag('安静')]
  expect(toggled(chosen, tag('安静'), 2)).toEqual([tag('轻松')])
  // The same name of another kind is an addition, and both places are taken.
  expect(toggled(chosen, tag('安静', 'custom'), 2)).toBeUndefined()
  expect(toggled(chosen, tag('安静', 'custom'), 3)).toEqual([...chosen, tag('安静', 'custom')])
})
