/*
 * Checks that the emoji table has unique names and survives the way to names and back, and that
 * unknown text is left alone.
 */
import { expect, it } from 'vitest'
import { RongIMEmoji } from './emoji'

const { list, emojiToSymbol, symbolToEmoji } = RongIMEmoji

it('names every emoji once, and finds each again by its name', () => {
  expect(new Set(list.map(({ symbol }) => symbol)).size).toBe(list.length)
  const all = list.map(({ emoji }) => emoji).join('')
  // Joined without gaps, so neighbouring emoji must be told apart.
  expect(emojiToSymbol(all)).toBe(list.map(({ symbol }) => symbol).join(''))
  expect(symbolToEmoji(emojiToSymbol(all))).toBe(all)
})

it('changes known emoji only', () => {
  expect(emojiToSymbol('好 😀❤ [no]')).toBe('好 [grinning face][red heart] [no]')
  expect(symbolToEmoji('[thinking face] [[heart eyes]] [thinking] [')).toBe('🤔 [😍] [thinking] [')
})
