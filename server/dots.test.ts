import { expect, test } from 'vitest'
import { hasTooManyDots } from './dots'

/** As a camera writes it: what it tells of the photo, with a small copy in it, stands before the photo's own size. */
const jpeg = (width: number, height: number) => {
  const told = Buffer.from([0xff, 0xe1, 0, 12, 0xff, 0xc0, 0, 17, 8, 0, 90, 0, 120, 3])
  const frame = Buffer.from([0xff, 0xc2, 0, 17, 8, 0, 0, 0, 0, 3])
  frame.writeUInt16BE(height, 5)
  frame.writeUInt16BE(width, 7)
  return Buffer.concat([Buffer.from([0xff, 0xd8]), told, frame]).toString('base64')
}

// The beginnings of pictures of 8000 × 6000 and 6000 × 4000 dots.
test.each([
  ['jpeg', jpeg(8000, 6000), jpeg(6000, 4000)],
  ['png', 'iVBORw0KGgoAAAANSUhEUgAAH0AAABdw', 'iVBORw0KGgoAAAANSUhEUgAAF3AAAA+g'],
  ['gif', 'R0lGODdhQB9wFw==', 'R0lGODdhcBegDw=='],
  ['bmp', 'Qk02cNwCAAAAADYEAAAoAAAAQB8AAHAXAAA=', 'Qk02Om4BAAAAADYEAAAoAAAAcBcAAKAPAAA='],
  ['webp, lossy', 'UklGRhDwAQBXRUJQVlA4IATwAQCQyj2dASpAH3AX', 'UklGRkT5AABXRUJQVlA4IDj5AAAw/h6dASpwF6AP'],
  ['webp, lossless', 'UklGRh4AAABXRUJQVlA4TBEAAAAvP9/bBQ==', 'UklGRh4AAABXRUJQVlA4TBEAAAAvb9fnAw=='],
  ['webp, extended', 'UklGRjTwAQBXRUJQVlA4WAoAAAAIAAAAPx8AbxcA', 'UklGRmj5AABXRUJQVlA4WAoAAAAIAAAAbxcAnw8A'],
  ['avif', 'AAAAIGZ0eXBhdmlmAAAAFGlzcGUAAAAAAAAfQAAAF3A=', 'AAAAIGZ0eXBhdmlmAAAAFGlzcGUAAAAAAAAXcAAAD6A='],
])('tells a %s that is too large', (_, large, fit) => {
  expect([large, fit, large.slice(0, 12)].map((head) => hasTooManyDots(Buffer.from(head, 'base64')))).toEqual([true, false, false])
})

test('takes whatever is no picture', () => {
  expect(['', 'BM', 'hello world'].map((text) => hasTooManyDots(Buffer.from(text)))).toEqual([false, false, false])
})
