import { showToast } from '@/runtime'

const MOST = 2999

/** What a field for seats or tickets holds: digits only, and no more than a session can take. */
export const typedCount = (field: HTMLInputElement) => {
  let count = field.value.replace(/\D/g, '')
  if (Number(count) > MOST) {
    void showToast({ title: `人数不能大于${MOST}人`, mask: true })
    count = String(MOST)
  }
  field.value = count
  return count
}
