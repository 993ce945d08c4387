/*
 * Holds the unit's turning point: one byte below a gigabyte still reads 1024.00MB.
 */
import { expect, test } from 'vitest'
import { formatSize } from './size'

test.each([
  [0, '0.00MB'],
  [1024 ** 3 - 1, '1024.00MB'],
  [1024 ** 3, '1.00GB'],
])('%d bytes read %s', (bytes, text) => {
  expect(formatSize(bytes)).toBe(text)
})
