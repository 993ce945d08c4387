/*
 * Exports the joining forms of one role in a community: it stops at an empty list, asks first,
 * then fetches the file and passes it to `saveToAlbum`.
 */
import type { Id } from '@contracts/common'
import { communityApi } from '@/api/communityApi'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { saveToAlbum } from '@/platform/images'
import { withLoading } from '@/runtime'
import { toast } from '@/store/state'
import type { ListedRole } from './deeds'

/** Hands over what people of one role wrote when joining, as a spreadsheet. */
export const useFormExport = (communityId: Id, role: ListedRole) => {
  const { askWhether } = useNavigation()
  const { send } = useSending()
  return (count: number) => send(async () => {
    // Checked before the question, so nobody confirms an export that would hold nothing.
    if (count <= 0) return toast('当前列表暂无表单')
    const question = { title: '导出表单', content: '应用内暂不支持直接保存导出表格,请分享至微信保存查看', confirmText: '去分享' }
    if (!(await askWhether(question))) return
    // Fetching and saving both happen inside the callback, so the loading notice covers the two of
    // them.
    await withLoading('正在导出,请稍候', async () => saveToAlbum(await communityApi.getMemberFormExport({ communityId, role })))
  })
}
