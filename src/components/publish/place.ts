/*
 * Cuts a slash-separated address down to its first and last parts, then limits its length through
 * `overflowText`.
 */
import { overflowText } from '@/common/filters'

/** "上海市 · 人民广场" of "上海市/上海市/黄浦区/人民广场". */
export const placeText = (address: string | undefined) => {
  // Empty parts are dropped, so a missing address gives an empty text.
  const parts = (address ?? '').split('/').filter(Boolean)
  return parts.length > 1 ? `${parts[0]} · ${parts.at(-1)}` : (parts[0] ?? '')
}

export const shortPlace = (address: string | undefined) => overflowText(placeText(address), 20)
