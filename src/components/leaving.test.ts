// @vitest-environment jsdom
import { defineComponent, h, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { askEither } from '@/common/navigation'
import { onBackPress, usePage } from '@/runtime'
import type { Page } from '@/runtime/page'
import { useLeaving } from './leaving'
import { mounted } from './mounted'
import Popup from './Popup.vue'

vi.mock('@/common/navigation', () => ({ askEither: vi.fn() }))
const ask = vi.mocked(askEither)

let page: Page
let isChanged = true
const save = vi.fn()
const belowIsAsked = vi.fn(() => true)

const Form = defineComponent(() => {
  useLeaving({ isChanged: () => isChanged, save, question: { title: '保存?' } })
  return () => h('input')
})
/** A form on the page, and above it a sheet with another one. */
const open = async () => {
  const isOpen = ref(true)
  const Screen = defineComponent(() => {
    page = usePage()
    onBackPress(belowIsAsked)
    return () => h(Popup, { 'show': isOpen.value, 'onUpdate:show': (show: boolean) => (isOpen.value = show) }, () => h(Form))
  })
  await mounted(Screen)
  return isOpen
}

const ways: [string, () => unknown][] = [
  ['the system\'s back', () => page.refusesBack('system')],
  ['a tap beside', () => document.querySelector<HTMLElement>('.popup')!.click()],
]

beforeEach(() => {
  document.body.replaceChildren()
  vi.clearAllMocks()
  isChanged = true
})

test.each(ways)('%s asks first and closes the sheet only', async (_, goBack) => {
  const isOpen = await open()
  let answer = (_: 'left' | undefined) => {}
  // The second tap asks nothing new.
  ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValue(undefined)
  goBack()
  goBack()
  await nextTick()
  expect(isOpen.value).toBe(true)
  answer('left')
  await vi.waitFor(() => expect(isOpen.value).toBe(false))
  expect(save).not.toHaveBeenCalled()
  expect(belowIsAsked).not.toHaveBeenCalled()
})

test('what is to be saved is handed over; whoever takes it closes the sheet', async () => {
  const isOpen = await open()
  ask.mockResolvedValue('right')
  page.refusesBack('system')
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  expect(isOpen.value).toBe(true)
})

test('nothing is asked where nothing was written', async () => {
  const isOpen = await open()
  isChanged = false
  expect(page.refusesBack('system')).toBe(true)
  expect(isOpen.value).toBe(false)
  expect(ask).not.toHaveBeenCalled()
  await nextTick()
  expect(page.refusesBack('system')).toBe(true)
  expect(belowIsAsked).toHaveBeenCalledOnce()
})
