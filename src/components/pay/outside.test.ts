/*
 * Plays through payments interrupted by a sign-out, a new sign-in or a reload, with the payment
 * service mocked and the clock faked. Signing in changes the token that resumePayments watches,
 * which then looks for that person's stored orders. The second test relies on the watcher that the
 * first one started.
 */
import { expect, it, vi } from 'vitest'
import { findOutcome, requestPayment } from '@/platform/payment'
import { storage } from '@/platform/storage'
import { showToast } from '@/runtime'
import { clearDevice } from '@/store/signOut'
import { state } from '@/store/state'
import { payOrder, resumePayments } from './outside'
import { isPaying } from './turn'

vi.mock('@/api/requestApi', () => ({ requestApi: {} }))
vi.mock('@/common/im', () => ({ rong: { imClose: () => {} } }))
vi.mock('@/common/sqlite', () => ({ SQLite: { closeDB: () => {} } }))
vi.mock('@/platform/payment', () => ({ findOutcome: vi.fn(), requestPayment: vi.fn() }))
vi.mock('@/store/state', async () => ({ state: (await import('vue')).reactive({ token: '', userInfo: { userId: '' } }) }))
vi.mock('@/runtime', async () => ({
  bus: (await import('@/runtime/bus')).bus,
  frontPage: { value: undefined },
  showToast: vi.fn(async () => {}),
}))

const told = () => vi.mocked(showToast).mock.calls.map(([words]) => words)
const pass = () => vi.advanceTimersByTimeAsync(2500)
const signIn = (userId: string) => {
  storage.set('userInfo', { userId })
  // The random part makes the token differ even for the same person, so the watcher fires again.
  Object.assign(state, { token: `${userId} ${Math.random()}`, userInfo: { userId } })
  return pass()
}

it('a payment that was left under way waits for its own person, also after they signed out, and is told once', async () => {
  vi.useFakeTimers()
  resumePayments()
  await signIn('1')
  // A payment that never settles leaves its order in storage, as a reload in the middle would.
  vi.mocked(requestPayment).mockReturnValue(new Promise(() => {}))
  for (const payParam of ['a', 'b']) void payOrder({ tradeChannel: 'alipay', payParam })

  const answers: ((outcome: 'paid') => void)[] = []
  vi.mocked(findOutcome).mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  await signIn('1')
  // Two orders are open but only one question, because resume waits for an outcome before it asks
  // for the next.
  expect([isPaying.value, answers.length]).toEqual([true, 1])
  clearDevice()
  await signIn('2')
  void payOrder({ tradeChannel: 'alipay', payParam: 'c' })
  // This answer comes after person 2 took over: finish stops at isHere, tells nothing and keeps
  // both orders for person 1.
  answers[0]!('paid')
  await pass()
  expect([isPaying.value, told()]).toEqual([false, []])

  vi.mocked(findOutcome).mockResolvedValue('paid')
  await signIn('1')
  expect(told()).toEqual(['上一笔支付已完成', '上一笔支付已完成'])
  await signIn('1')
  expect(told()).toHaveLength(2)
  await signIn('2')
  expect(told()).toHaveLength(3)
})

it('tells of a payment again whose first words a reload has taken away', async () => {
  vi.useFakeTimers()
  vi.mocked(showToast).mockClear()
  vi.mocked(requestPayment).mockResolvedValue(true)
  vi.mocked(findOutcome).mockResolvedValue('paid')
  await signIn('4')
  await payOrder({ tradeChannel: 'alipay', payParam: 'd' })
  // payOrder forgets a paid order only a second after it resolves, so this sign-in still finds d.
  await signIn('4')
  expect(told()).toEqual(['上一笔支付已完成'])
  await payOrder({ tradeChannel: 'alipay', payParam: 'e' })
  // Lets that second pass, so e is forgotten before the next sign-in.
  await pass()
  await signIn('4')
  expect(told()).toHaveLength(1)
})
