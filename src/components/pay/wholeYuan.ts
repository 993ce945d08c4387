import { typedPrice } from '@/common/utils'
import { showToast } from '@/runtime'

/** What a field for a price without cents holds. */
export const typedWhole = (text: string) => {
  const [yuan = '', cents] = typedPrice(text).split('.')
  if (cents !== undefined) void showToast({ title: '请输入整数', mask: true })
  return yuan
}
