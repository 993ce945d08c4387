/*
 * Plays payments whose answer got lost against useTransfer, with the backend, the dialogs and the
 * page faked, while storage, turns and the look-up logic run as they are. Most tests start from
 * loseOne, which leaves a record in storage, then choose what settle answers, tap again through
 * begin, let fake time pass and check the dialogs, the record and whether the steps ran. The turn
 * in turn.ts is module state that beforeEach doesn't reset, so time must run on until it is
 * released, or the next begin is turned away.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { requestApi } from '@/api/requestApi'
import { showModal } from '@/common/navigation'
import { storage } from '@/platform/storage'
import { showToast } from '@/runtime'
import { toast } from '@/store/state'
import { useTransfer } from './transfer'
import { findUnsettled } from './unsettled'

vi.mock('@/api/requestApi', () => ({ requestApi: { settle: vi.fn() } }))
vi.mock('@/common/navigation', () => ({ go: { navigateTo: vi.fn() }, showModal: vi.fn() }))
vi.mock('@/store/state', () => ({ toast: vi.fn() }))
/**
 * vi.mock is hoisted above the imports, so what its factories use must be hoisted too. The page
 * has to be reactive, because useTransfer watches `visible` and would not notice a change to a
 * plain object.
 */
const { view } = await vi.hoisted(async () => ({ view: (await import('vue')).reactive({ visible: true }) }))
vi.mock('@/runtime', async () => ({
  bus: (await import('@/runtime/bus')).bus,
  showToast: vi.fn(async () => {}),
  usePage: () => ({ view }),
  withLoading: (_: string, work: () => unknown) => work(),
}))

const settle = vi.mocked(requestApi.settle)
const lost = { errMsg: 'no connection' }
/**
 * By default this outlasts the 500 ms that a turn takes at least, so the next begin finds it free.
 */
const pass = (milliseconds = 600) => vi.advanceTimersByTimeAsync(milliseconds)
const be = (userId: string) => storage.set('userInfo', { userId })
const told = () => vi.mocked(showModal).mock.calls.map(([{ title }]) => title)

/** A payment whose answer got lost, and the look-ups after it. */
const loseOne = async (isFree = false, isSameWish?: () => boolean) => {
  const page = useTransfer('支付', isSameWish)
  settle.mockRejectedValue(lost)
  void page.begin(() => page.transfer(() => Promise.reject(lost), isFree)).catch(() => {})
  // askTwice waits 3000 ms before its second try, so 4000 let that one fail as well. The outcome
  // is then undefined, which shows the dialog but leaves the record in place.
  await pass(4000)
  settle.mockReset()
  return page
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // `tell` takes any resolved dialog as heard, whatever its value, and a rejected one as unheard.
  vi.mocked(showModal).mockResolvedValue('')
  storage.remove('openTransfer')
  view.visible = true
  be('1')
})

it('keeps what was found until its person has heard of it, also on another page', async () => {
  const { begin } = await loseOne()
  expect(told()).toEqual(['支付结果未知'])
  let read = () => {}
  vi.mocked(showModal).mockReturnValueOnce(new Promise((resolve) => (read = () => resolve(''))))
  settle.mockResolvedValueOnce({ answer: 'paid' })
  const [steps, found] = [vi.fn(), vi.fn()]
  void begin(steps, found)
  view.visible = false
  await pass()
  expect(told()).toEqual(['支付结果未知', '上一笔支付已成功'])
  // The dialog is still open here, so begin has reached neither forget nor `found`.
  expect([findUnsettled(), found.mock.calls.length]).toEqual([expect.anything(), 0])
  read()
  await pass()
  expect([findUnsettled(), found.mock.calls, steps.mock.calls.length]).toEqual([undefined, [[true, 'paid']], 0])
})

it('tells again what another page has swept off the screen', async () => {
  const { begin } = await loseOne()
  // A rejected dialog makes begin return before forget, so the second tap looks the same record up
  // and tells of it again.
  vi.mocked(showModal).mockRejectedValueOnce('unanswered')
  settle.mockResolvedValue({ answer: 'paid' })
  const steps = vi.fn()
  for (let tap = 0; tap < 2; tap++) {
    void begin(steps)
    await pass()
  }
  expect([told(), steps.mock.calls, findUnsettled()]).toEqual([['支付结果未知', '上一笔支付已成功', '上一笔支付已成功'], [], undefined])
})

it.each([
  ['the same wish', true, true, []],
  ['another wish', false, true, ['上一笔支付已成功']],
  ['the same wish after a visit elsewhere', true, false, ['上一笔支付已成功']],
])('lets only its page tell what is found at the next tap, unless it could be misread: %s', async (_, isSame, stays, dialogs) => {
  const { begin } = await loseOne(false, () => isSame)
  // Leaving and returning without a pause is noticed only because the watcher is sync; a batched
  // one would compare true with true and leave hasStayed set.
  view.visible = stays
  view.visible = true
  settle.mockResolvedValue({ answer: 'paid' })
  const found = vi.fn()
  void begin(vi.fn(), found)
  await pass()
  expect([told().slice(1), found.mock.calls, findUnsettled()]).toEqual([dialogs, [[true, 'paid']], undefined])
})

it('tells nobody else, and waits for its own person', async () => {
  const { begin } = await loseOne()
  let answer = (_: null) => {}
  settle.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const steps = vi.fn()
  void begin(steps)
  await pass()
  // The person changes while the look-up is pending. Once null arrives `stay` throws, so the
  // record survives, although null would otherwise clear it.
  be('2')
  answer(null)
  await pass(4000)
  expect([told(), steps.mock.calls.length, findUnsettled()]).toEqual([['支付结果未知'], 0, undefined])
  be('1')
  expect(findUnsettled()).toBeDefined()
})

it('begins nothing on a page that was left while the last one was looked up', async () => {
  const { begin } = await loseOne()
  settle.mockResolvedValue(null)
  const steps = vi.fn()
  view.visible = false
  void begin(steps)
  await pass()
  expect(steps).not.toHaveBeenCalled()
  view.visible = true
  // The null has already cleared the record, so these steps run without another look-up.
  void begin(steps)
  await pass()
  expect(steps).toHaveBeenCalledTimes(1)
})

it('says where somebody is by now that the payment from a page that was left went through', async () => {
  const { transfer } = useTransfer('支付')
  settle.mockResolvedValueOnce({ answer: 'paid' })
  view.visible = false
  expect(await transfer(() => Promise.reject(lost))).toBe('paid')
  expect(showToast).toHaveBeenCalledWith('支付已完成')
  expect(findUnsettled()).toBeUndefined()
})

it('keeps an answer for its person who has gone meanwhile, and the page tells nobody else', async () => {
  const { transfer } = useTransfer('支付')
  // With the person changed during sending, `done` throws before both the toast and forget.
  const done = transfer(async () => be('2'))
  await expect(done).rejects.toThrow()
  expect([vi.mocked(showToast).mock.calls, findUnsettled()]).toEqual([[], undefined])
  be('1')
  expect(findUnsettled()).toBeDefined()
})

it('leaves it to the person, once, where nobody will ever be able to tell', async () => {
  const { begin } = await loseOne()
  // Eight days exceed the six of KNOWN, so null becomes 'untold': the dialog comes once more, the
  // record is forgotten, and the second tap runs its steps.
  vi.setSystemTime(Date.now() + 8 * 86_400_000)
  settle.mockResolvedValue(null)
  const steps = vi.fn()
  for (const times of [0, 1]) {
    void begin(steps)
    await pass()
    expect([told(), steps.mock.calls.length]).toEqual([['支付结果未知', '支付结果未知'], times])
  }
})

it('speaks of no money where there was none', async () => {
  await loseOne(true)
  expect([told(), vi.mocked(toast).mock.calls]).toEqual([[], [['网络连接失败']]])
})
