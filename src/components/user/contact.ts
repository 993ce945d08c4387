import { copyText } from '@/platform/clipboard'
import { toast } from '@/store/state'

/** Copies a field's value and names the field once that is done. */
export const copyField = (label: string, value?: string) => {
  if (!value) return
  setTimeout(() => {
    copyText(value).then(
      () => toast(`${label}复制成功`),
      () => toast('复制失败'),
    )
  }, 100)
}
