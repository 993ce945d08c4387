import { typedPrice, typedWhole } from '@/common/utils'
import { showToast } from '@/runtime'

/** What a field for a price without cents holds. */
export const typedYuan = (text: string) => {
  if (typedPrice(text).includes('.')) void showToast({ title: '请输入整数', mask: true })
  return typedWhole(text)
}
