import { copyText } from '@/platform/clipboard'
import { inTap } from '@/platform/inTap'
import { showToast } from '@/runtime'

/** Copies a text and says so. */
export const copy = (text: string | Promise<string>, done = '复制成功') =>
  inTap('复制到剪贴板', async () => {
    const isCopied = await copyText(text).then(() => true, () => false)
    return showToast(isCopied ? done : '复制失败')
  })
