/*
 * Drives the whole way to a seat with fake timers: the tap, the checks, the password prompt, the
 * request and what follows a lost or refused answer. Server calls, navigation and wallet are
 * mocked, while the real transfer and turn code runs beneath, so the counts of send, settle,
 * reload and done show which way was taken. Steps that wait go on only when `pass` advances the
 * time. Each test builds its own page, but payment turns are shared between them.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { myApi } from '@/api/myApi'
import { requestApi } from '@/api/requestApi'
import { takeTurn } from '@/components/pay/turn'
import { storage } from '@/platform/storage'
import { toast, userWalletInfo } from '@/store/state'
import { useJoining, type Joining, type Order } from './joining'

vi.mock('@/api/myApi', () => ({ myApi: { getUserAccountInfo: vi.fn() } }))
vi.mock('@/api/partyDetailApi', () => ({ partyDetailApi: { getFormItem: vi.fn(async () => []) } }))
vi.mock('@/api/requestApi', () => ({ requestApi: { settle: vi.fn() } }))
/**
 * Factories of vi.mock run before this file's own constants exist, so what they share has to be
 * hoisted. By default confirm resolves, as when the person agrees; a rejection means they would
 * rather not.
 */
const { go, confirm } = vi.hoisted(() => ({ go: { navigateTo: vi.fn() }, confirm: vi.fn(async () => {}) }))
vi.mock('@/common/navigation', () => ({ go, showModal: confirm, useNavigation: () => ({ go, showModal: confirm }) }))
vi.mock('@/store/state', () => ({ toast: vi.fn(), userWalletInfo: vi.fn() }))
vi.mock('@/runtime', async () => ({
  bus: (await import('@/runtime/bus')).bus,
  usePage: () => ({ view: { visible: true } }),
  useTimers: () => ({ after: (time: number, run: () => void) => setTimeout(run, time) }),
  withLoading: (_: string, work: () => unknown) => work(),
}))

const account = { userId: '1', phone: '13900000002', region: '86', setPayPassword: '1' }
const answers = { realName: '周周', phone: '13900000002', email: '', weixin: '', formItem: [{ name: '忌口', value: '无' }] }
const party = { partyId: '7', formState: '1' }

const send = vi.fn<Order<string>['send']>(async () => 'a seat')
const settle = vi.mocked(requestApi.settle)
const reload = vi.fn()
const done = vi.fn()

/** A page that sells one seat. */
const page = (order: Partial<Order<string>> = {}, asked: typeof party = { ...party, formState: '0' }) => {
  const tap = (): Promise<void> =>
    joining.attempt(async () => {
      if (await joining.hasForm(asked)) await joining.checkout({ price: '50', send, reload, done, ...order })
    })
  // The type is written out because tap and joining refer to each other. The effect scope takes
  // the place of the component that would own the computed state.
  const joining: Joining = effectScope().run(() => useJoining(tap))!
  return { joining, tap }
}
const pass = (time = 0) => vi.advanceTimersByTimeAsync(time)

// clearAllMocks forgets calls but keeps implementations, so the defaults are set anew. A wallet of
// 50.00 just covers the seat's 50, as only a smaller balance is turned away.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  storage.set('userInfo', { userId: '1' })
  settle.mockResolvedValue(null)
  vi.mocked(myApi.getUserAccountInfo).mockResolvedValue(account)
  vi.mocked(userWalletInfo).mockResolvedValue({ cashMoney: '50.00', cashFreeze: '0.00' })
})
// Lets a sign-up that a test has just released run to its end, since a turn still held would make
// the next test's page busy.
afterEach(() => pass(1000))

describe('a paid sign-up', () => {
  // The rows follow the order of the checks in checkout: each fails one and passes those before
  // it.
  it.each([
    ['no account', null, '50.00', '/pages/login/index'],
    ['no phone', { ...account, phone: '' }, '50.00', '/pages/my/setting/account/bindMobile'],
    ['no pay password', { ...account, setPayPassword: 0 }, '50.00', '/pages/my/setting/account/setPay/verify'],
    ['too little money', account, '49.99', '/pages/user/wallet/recharge/index'],
  ])('with %s leads to the page that mends it', async (_, found, cashMoney, route) => {
    vi.mocked(myApi.getUserAccountInfo).mockResolvedValue(found)
    vi.mocked(userWalletInfo).mockResolvedValue({ cashMoney, cashFreeze: 0 })
    const { joining, tap } = page()
    void tap()
    // The way to the phone page waits 100 ms; the other rows need only their promises to resolve.
    await pass(100)
    expect(vi.mocked(go.navigateTo).mock.calls).toEqual([[route]])
    expect([joining.prompt.isOpen, joining.isBusy, send.mock.calls.length]).toEqual([false, false, 0])
  })

  it('stays where it is when the person would rather not recharge', async () => {
    vi.mocked(confirm).mockRejectedValueOnce(undefined)
    const { joining, tap } = page({ price: '50.01' })
    await tap()
    expect([vi.mocked(go.navigateTo).mock.calls.length, joining.isBusy]).toEqual([0, false])
  })

  it('is sent once for each right password, however often it is tapped', async () => {
    const { joining, tap } = page()
    // The second tap finds isUnderWay set, as attempt sets it before its first await.
    await Promise.all([tap(), tap()])
    expect(userWalletInfo).toHaveBeenCalledTimes(1)
    expect(joining.prompt).toEqual({ isOpen: true, amount: '50' })
    expect(send).not.toHaveBeenCalled()
    joining.setPayOk()
    // The first call took the stored payment away, so this one and the later one find nothing to
    // send.
    joining.setPayOk()
    void tap()
    await pass(600)
    joining.setPayOk()
    await pass(600)
    expect(send).toHaveBeenCalledTimes(1)
    expect(done).toHaveBeenCalledWith('a seat')
  })

  it('can be tried again after a refusal, and only after it', async () => {
    let refuse = () => {}
    // A status with a code in its data counts as the server's answer, so settle has nothing to
    // clear up.
    send.mockImplementationOnce(() => new Promise((_, reject) => (refuse = () => reject({ statusCode: 200, data: { code: 500 } }))))
    const { tap } = page({ price: 0 })
    void tap()
    await pass(30_000)
    void tap()
    await pass(30_000)
    expect(send).toHaveBeenCalledTimes(1)
    refuse()
    await pass()
    void tap()
    await pass(600)
    expect([send, reload, settle, done].map(({ mock }) => mock.calls.length)).toEqual([2, 1, 0, 1])
  })

  it('holds off other taps until the page has shown the new seat', async () => {
    let shown = () => {}
    const { tap } = page({ price: '0.00', done: () => new Promise<void>((resolve) => (shown = resolve)) })
    void tap()
    await pass(5000)
    void tap()
    await pass(5000)
    expect(send).toHaveBeenCalledTimes(1)
    shown()
  })
})

describe('a sign-up whose answer got lost', () => {
  // Without a status nobody knows whether the seat was taken, so settle is asked before the
  // sign-up counts as failed.
  const lost = { errMsg: 'no connection' }
  const calls = () => [send, settle, reload, done].map(({ mock }) => mock.calls.length)

  it('has gone through if the server says so', async () => {
    send.mockRejectedValueOnce(lost)
    settle.mockResolvedValueOnce({ answer: 'the seat after all' })
    void page({ price: 0 }).tap()
    await pass(600)
    expect(calls()).toEqual([1, 1, 0, 1])
    expect(done).toHaveBeenCalledWith('the seat after all')
  })

  it('has failed if the server knows nothing of it, and is another one when it is tried again', async () => {
    send.mockRejectedValueOnce(lost)
    const { tap } = page({ price: 0 })
    void tap()
    await pass(600)
    expect(calls()).toEqual([1, 1, 1, 0])
    void tap()
    await pass(600)
    expect(calls()).toEqual([2, 1, 1, 1])
    const [first, second] = send.mock.calls.map(([{ requestKey }]) => requestKey)
    expect(first).not.toBe(second)
  })

  it('is never sent again before the server could be asked', async () => {
    send.mockRejectedValueOnce(lost)
    settle.mockRejectedValue(lost)
    const { tap } = page({ price: 0 })
    void tap()
    await pass(4000)
    void tap()
    await pass(4000)
    // Four questions over both taps, yet still one send: isClear holds the second tap back while
    // the first sign-up is unsettled.
    expect(calls()).toEqual([1, 4, 1, 0])
    // The reset also sets settle's count back to zero, which is why it reads 1 below. The answer
    // now reaches done through found and last.finish, without another send.
    settle.mockReset().mockResolvedValueOnce({ answer: 'the seat after all' })
    void tap()
    await pass(600)
    expect(calls()).toEqual([1, 1, 1, 1])
    expect(done).toHaveBeenCalledWith('the seat after all')
    expect(confirm).not.toHaveBeenCalled()
  })
})

it('says so when a payment runs elsewhere, and looks busy until it has ended', async () => {
  const { joining, tap } = page({ price: 0 })
  // The turn is held from outside this page: isBusy follows isPaying even though isUnderWay stays
  // false.
  void takeTurn(() => new Promise((resolve) => setTimeout(resolve, 5000)))
  void tap()
  await pass(1000)
  expect([joining.isBusy, send.mock.calls.length, vi.mocked(toast).mock.calls]).toEqual([true, 0, [['正在支付，请稍候']]])
  await pass(4000)
  expect(joining.isBusy).toBe(false)
})

describe('a free sign-up', () => {
  // The columns are what the free order needs, reads of the account, requests sent, and whether
  // the prompt opens. A payment goes through all the checks and then waits for the password, so
  // nothing is sent yet.
  it.each([
    [undefined, 0, 1, false],
    ['account', 1, 1, false],
    ['payment', 1, 0, true],
  ] as const)('that needs %s asks no more than that', async (freeNeeds, asked, sent, isPrompted) => {
    const { joining, tap } = page({ price: '0', freeNeeds })
    void tap()
    await pass(600)
    const calls = [myApi.getUserAccountInfo, send].map((call) => vi.mocked(call).mock.calls.length)
    expect([...calls, joining.prompt.isOpen]).toEqual([asked, sent, isPrompted])
  })
})

it('asks the form once a sign-up, filled again after a refusal, and anew after a seat', async () => {
  const { joining, tap } = page({ price: 0 }, party)
  const sent = { ...answers, formItem: '[{"name":"忌口","value":"无"}]' }
  await tap()
  expect([joining.form.isOpen, send.mock.calls.length]).toEqual([true, 0])
  Object.assign(joining.form.draft, answers)
  // A lost answer keeps the form filled, so the next tap sends the same answers at once. The 500
  // is an answer, so it clears isFilled but not the draft, and the tap after it opens the form
  // again.
  send.mockRejectedValueOnce({ errMsg: 'lost' }).mockRejectedValueOnce({ statusCode: 200, data: { code: 500 } })
  joining.fillForm()
  await pass(600)
  void tap()
  await pass(600)
  expect(send.mock.calls).toMatchObject([[{ form: sent, price: 0 }], [{ form: sent, price: 0 }]])
  expect(joining.form.isOpen).toBe(false)

  await tap()
  expect(joining.form).toMatchObject({ isOpen: true, draft: answers })
  joining.fillForm()
  await pass(600)
  await tap()
  expect(joining.form).toMatchObject({ isOpen: true, draft: { realName: '', formItem: [] } })
  expect([send, done].map(({ mock }) => mock.calls.length)).toEqual([3, 1])
})
