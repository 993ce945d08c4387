import { copyText } from '@/platform/clipboard'
import { showToast } from '@/runtime'

/** Copies a text and says so. */
export const copy = async (text: string, done = '复制成功') => {
  try {
    await copyText(text)
  } catch {
    return showToast({ title: '复制失败' })
  }
  return showToast({ title: done })
}
