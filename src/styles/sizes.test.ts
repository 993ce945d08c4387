import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('text comes in the sizes of the theme', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(vue|css)$/.test(file))
  const others = files.filter((file) => /font-size:\s*[\d.]+(px|rpx|rem)/.test(readFileSync(`src/${file}`, 'utf8')))
  expect(files).not.toEqual([])
  expect(others).toEqual([])
  // Safari enlarges the page at a field with small text.
  const small = /^[^{}<:]*\b(input|textarea|select)\b[^{}<:]*\{[^}]*font(-size)?:[^;]*(inherit|--size(-small)?\))/m
  expect(files.filter((file) => file !== 'styles/theme.css' && small.test(readFileSync(`src/${file}`, 'utf8')))).toEqual([])
})
