// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { configApi } from '@/api/configApi'
import { userApi } from '@/api/userApi'
import { mounted } from '../mounted'
import activeZorviCard from './activeZorviCard.vue'

it('offers another try for a card that could not be read, and tells its price anew each time it opens', async () => {
  vi.spyOn(configApi, 'getConfigParams').mockResolvedValue({})
  const card = { cardId: '5', price: '0', remainQuantity: 1, avatar: '', nickname: '山野阿澈' }
  // The rejection is used up by the first read; the retry and later reads get the free card.
  const read = vi.spyOn(userApi, 'getPromoteZorviCardInfo').mockRejectedValueOnce({ errMsg: 'lost' }).mockResolvedValue(card as never)
  const { tap, find, props } = await mounted(activeZorviCard, { value: true, cardId: '5' }, [])
  await vi.waitFor(() => expect(find('[role=dialog]')?.textContent).toContain('重新加载'))
  await tap('button', '重新加载')
  await vi.waitFor(() => expect(find('[role=dialog]')?.textContent).toContain('免费激活'))

  // The price changes while the dialog is still open, so 60.00 can only show up if reopening reads
  // the card again.
  read.mockResolvedValue({ ...card, price: '60' } as never)
  props.value = false
  // Vue batches changes made in one tick: without this wait, false and true would cancel out and
  // nothing would reopen.
  await nextTick()
  props.value = true
  await vi.waitFor(() => expect(find('[role=dialog]')?.textContent).toContain('60.00'))
  expect(read).toHaveBeenCalledTimes(3)
})
