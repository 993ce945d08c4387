/*
 * Checks which compression steps smallPicture takes for a given width and first result, with the
 * platform's image functions mocked.
 */
import { expect, it, vi } from 'vitest'
import { compressPicture, getImageInfo } from '@/platform/images'
import { smallPicture } from './picture'

vi.mock('@/platform/images', () => ({ getImageInfo: vi.fn(), compressPicture: vi.fn() }))

/**
 * Queues one result for each expected compression, its path being its index, so the returned path
 * tells which step it came from. The reset drops calls and results left by the case before.
 */
const sizes = (width: number, ...results: { size: number; height?: number }[]) => {
  vi.mocked(getImageInfo).mockResolvedValue({ path: 'a', width, height: 1, orientation: 'up' })
  vi.mocked(compressPicture).mockReset()
  results.forEach(({ size, height = 1 }, index) =>
    vi.mocked(compressPicture).mockResolvedValueOnce({ path: `${index}`, size, height, width: Math.min(width, 750), name: '', type: '' }))
}

// Sizes sit on the limits: 60,000 bytes up to a width of 750, and 50,000 above it. In a wide
// picture's second step, a height of 499 keeps the width at 750 and 500 narrows it to 500.
it.each([
  ['of 750, just small enough', 750, [{ size: 60_000 }], [[80, 750]]],
  ['of 300, too heavy', 300, [{ size: 60_001 }, { size: 1 }], [[80, 300], [50, 600]]],
  ['wide, just small enough', 751, [{ size: 50_000 }], [[90, 750]]],
  ['wide and low', 2000, [{ size: 50_001, height: 499 }, { size: 1 }], [[90, 750], [10, 750]]],
  ['wide and high', 2000, [{ size: 50_001, height: 500 }, { size: 1 }], [[90, 750], [10, 500]]],
])('a picture %s is made small in as few steps as it needs', async (_, width, results, steps) => {
  sizes(width, ...results)
  expect(await smallPicture('a')).toBe(String(results.length - 1))
  expect(vi.mocked(compressPicture).mock.calls.map(([{ quality, width }]) => [quality, width])).toEqual(steps)
})

it('a picture that cannot be read goes out as it is, one that cannot be written does not', async () => {
  vi.mocked(getImageInfo).mockRejectedValueOnce(new Error('image not readable'))
  expect(await smallPicture('')).toBe('')
  // Must come before the rejection is queued, because it resets that mock.
  sizes(100)
  vi.mocked(compressPicture).mockRejectedValueOnce(new Error('image too large'))
  await expect(smallPicture('a')).rejects.toThrow()
})
