import { expect, test } from 'vitest'
import { breakLines, cutLine } from './lines'

/** Latin letters are half as wide as Chinese ones. */
const upTo = (width: number) => (line: string) =>
  [...line].reduce((sum, character) => sum + (character < '\u2000' ? 0.5 : 1), 0) <= width

test.each([
  ['周末一起去看海', 4, ['周末一起', '去看海']],
  ['', 4, ['']],
  ['a quiet evening', 4, ['a quiet', 'evening']],
  ['去看海吧，好', 4, ['去看海', '吧，好']],
  ['一起去《看海》', 4, ['一起去', '《看海》']],
  ['第一行\n\n第二行', 4, ['第一行', '', '第二行']],
  ['看 https://a.example/long', 4, ['看 https', '://a.exa', 'mple/lon', 'g']],
  ['一二三👨‍👩‍👧四', 8, ['一二三👨‍👩‍👧', '四']],
])('%j breaks where a reader expects it', (text, width, lines) => {
  expect(breakLines(text, upTo(width))).toEqual(lines)
})

test('what is left out is seen', () => {
  expect(breakLines('周末一起去看海吧好不好', upTo(4), 2)).toEqual(['周末一起', '去看海…'])
  expect(breakLines('周末\n看海', upTo(4), 2)).toEqual(['周末', '看海'])
  expect(breakLines('一\n二\n三', upTo(4), 2)).toEqual(['一', '二…'])
  expect(cutLine('周末一起去看海', upTo(4))).toBe('周末一…')
})
