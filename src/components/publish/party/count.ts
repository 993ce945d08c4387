import { typedWhole } from '@/common/utils'
import { showToast } from '@/runtime'

const MOST = 2999

/** What a field for seats or tickets holds: a whole number, and no more than a session can take. */
export const typedCount = (text: string) => {
  const count = typedWhole(text)
  if (Number(count) <= MOST) return count
  void showToast({ title: `人数不能大于${MOST}人`, mask: true })
  return String(MOST)
}
