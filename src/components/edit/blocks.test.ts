/*
 * Checks the making of text and picture blocks and the changes of a block list.
 */
import { expect, it } from 'vitest'
import { typedText, type Block } from '../media/document'
import { insertBlock, pictureBlock, removeBlock, replacingBlock, swapBlocks, textBlock } from './blocks'

const picture = { path: 'blob:a', width: 30, height: 20, orientation: 'up', url: '/a.png', name: 'a.png' } as const

it('stores a text as its readers expect it, and shows it as typed', () => {
  const typed = `<b>"a"</b>\t'b' & c\nd`
  const { data } = textBlock(typed)
  // The tab becomes two non-breaking spaces, while the ampersand and the line break stay as typed.
  expect(data).toBe('&lt;b&gt;&quot;a&quot;&lt;/b&gt;&nbsp;&nbsp;&apos;b&apos; & c\nd')
  expect(typedText(data as string)).toBe(typed)
})

it('keeps what the phone tells of a new picture, and the four fields of one in another’s place', () => {
  // `path` is the one field left out, and the sizes stay numbers.
  expect(pictureBlock(picture).data).toEqual({ width: 30, height: 20, orientation: 'up', url: '/a.png', name: 'a.png' })
  expect(replacingBlock(picture).data).toEqual({ width: '30', height: '20', url: '/a.png', name: 'a.png' })
})

it('changes one place and leaves the rest whole, odd blocks included', () => {
  // Null and an unknown type stand for entries that this editor does not understand but must carry
  // along.
  const odd = [null, { type: 'later', data: [1] }, textBlock('a')] as Block[]
  const longer = insertBlock(odd, 1, textBlock('b'))
  expect(longer).toEqual([null, textBlock('b'), odd[1], odd[2]])
  // Without the inserted text the list is null, later, a; swapping the first two gives later,
  // null, a.
  expect(swapBlocks(removeBlock(longer, 1), 0, 1)).toEqual([odd[1], null, odd[2]])
  // The list passed in must not have grown by the insertion.
  expect(odd).toHaveLength(3)
})
