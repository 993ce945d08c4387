// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mounted } from '../mounted'
import msubTabs from './msubTabs.vue'
import msubTabsMark from './msubTabsMark.vue'
import mTabsSort from './mTabsSort.vue'
import { isSame } from './tabs'

// The components wait before they move their mark, so the tests drive the time. jsdom has neither
// `ResizeObserver` nor a scrolling `scrollTo` on elements.
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('ResizeObserver', class { observe() {} disconnect() {} })
  // Set on the prototype itself, so `unstubAllGlobals` doesn't take it back.
  Element.prototype.scrollTo = () => {}
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/**
 * Made anew for each test, because a component writes `sort` into the items.
 */
const wishes = () => [
  { key: 'lately', title: '最新', type: 'lately' },
  { key: 'cost', title: '预算', type: 'cost', sort: '' },
  { key: 'city', title: '同城', type: 'city' },
]

it('matches keys across number and text', () => {
  // 0 matches '' because `Number('')` is 0. '0' and '' are both text and differ as such, and 'a'
  // becomes NaN, which equals nothing.
  expect([isSame(1, '1'), isSame(0, ''), isSame('0', ''), isSame('a', 0)]).toEqual([true, true, false, false])
})

it('narrows the tab in front to a budget', async () => {
  const nav_list = wishes()
  const { find, tap, events, props } = await mounted(msubTabs, { nav_list, value: 'lately', sourceType: '心愿墙' }, [
    'input',
    'change',
  ])
  // Setting `value` by script fires no event, so the component has to be told.
  const type = (index: number, text: string) => {
    const field = document.querySelectorAll<HTMLInputElement>('.bounds input')[index]!
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  const last = () => events.at(-1)![1]

  await tap('.filter')
  // Typed the wrong way round: 300 as the lower bound and 50 as the upper come out as 50 to 300.
  type(0, '300')
  type(1, '50')
  await tap('button', '确定')
  expect(last()).toEqual({ index: 1, key: 'lately', title: '最新', costMin: '50', costMax: '300' })

  // Emptied in place, since the component's events go on arriving in this same array.
  events.length = 0
  await tap('[role=tab]', '预算')
  expect(events).toEqual([['input', 'cost']])
  expect(nav_list[1]!.sort).toBe('asc')
  await tap('.filter')
  await tap('button', '确定')
  // The order is 'desc' although the tap wrote 'asc' into the item, as none has been picked from
  // the menu yet. The bounds typed before still hold.
  expect(last()).toEqual({ index: 2, key: 'cost', title: '预算', sort: 'desc', costMin: '50', costMax: '300' })
  await tap('[role=menuitemradio]', '预算升序')
  // A picked order goes out without bounds and shuts the menu.
  expect(last()).toEqual({ index: 2, key: 'cost', title: '升序', sort: 'asc' })
  expect(find('[role=menu]')).toBeUndefined()

  props.value = 'city'
  await tap('.filter')
  // With one bound empty there is nothing to swap, so 300 stays the upper one.
  type(0, '')
  await tap('button', '确定')
  expect(last()).toEqual({ index: 3, key: 'city', title: '同城', costMin: '', costMax: '300' })
  await tap('.filter')
  await tap('button', '重置')
  expect(last()).toEqual({ index: 3, key: 'city', title: '同城', costMin: '', costMax: '' })

  // For this source the same tab has neither orders nor a budget.
  props.sourceType = '活动'
  await tap('[role=tab]', '预算')
  expect([find('[role=menu]'), find('.filter')]).toEqual([undefined, undefined])
})

it('opens and shuts the orders without a change', async () => {
  const { find, tap, events } = await mounted(mTabsSort, { nav_list: wishes(), value: 'lately' }, ['input', 'change'])
  await tap('[role=tab]', '预算')
  expect(find('[role=menu]')).toBeDefined()
  await tap('[role=tab]', '预算')
  expect(find('[role=menu]')).toBeUndefined()
  // Opening and shutting each select the tab, but neither asks for a new list.
  expect(events).toEqual([['input', 'cost'], ['input', 'cost']])
  await tap('[role=tab]', '预算')
  await tap('[role=menuitemradio]', '预算降序')
  // Unlike above, the item's own `type` and empty bounds come along.
  expect(events.at(-1)).toEqual([
    'change',
    { index: 2, key: 'cost', sort: 'desc', title: '降序', costMin: '', costMax: '', type: 'cost' },
  ])
})

it('sets off the tab tapped last until the first one is selected again', async () => {
  const nav_list = [{ key: '', title: '全部' }, { key: 'cost', title: '预算' }]
  const { find, tap, events, props } = await mounted(msubTabsMark, { nav_list, value: '' }, ['input', 'change'])
  const marked = () => find('.marked')?.textContent?.trim()
  expect(marked()).toBe('全部')
  // The mark goes once the wait is over, because the first tab is the selected one.
  await vi.advanceTimersByTimeAsync(100)
  expect(marked()).toBeUndefined()

  await tap('[role=tab]', '预算')
  // Here the tap itself already sends a `change`, with 'asc', besides opening the menu.
  expect(events).toEqual([['input', 'cost'], ['change', { key: 'cost', title: '预算', sort: 'asc' }]])
  expect([marked(), find('[role=menu]') !== undefined]).toEqual(['预算', true])
  props.value = 'cost'
  await vi.advanceTimersByTimeAsync(100)
  expect(marked()).toBe('预算')
  props.value = ''
  await vi.advanceTimersByTimeAsync(100)
  expect(marked()).toBeUndefined()
})
