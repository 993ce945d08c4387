/*
 * Sets a page against a second device of the same account. The page loads its state, `ask` then
 * changes that state at the service without the page knowing, and the page's buttons are clicked
 * while what they show is out of date. Results are read back from the service or after a reload,
 * because the page's own display would prove nothing.
 */
import { expect, test } from './fixtures'

const ann = '13800000003'

interface Feed<Row> {
  list: Row[]
}

test('what was marked on another device is never turned the wrong way', async ({ page, context, server }) => {
  await server.signIn(context, ann)
  const ask = await server.as(ann)
  const button = (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true })
  const kept = async () => {
    const { list } = await ask<Feed<{ sourceId: string }>>('/api/user/collect/page', { pageNum: 1, pageSize: 100 })
    return list.map(({ sourceId }) => sourceId)
  }
  // Starts from an empty collection. The rows are read for their id alone, so the three types are
  // tried in turn. The list is read again before each try, because `doCollect` also adds: one call
  // too many would put the row back.
  for (const sourceId of await kept()) {
    for (const sourceType of ['party', 'dynamic', 'talk-group']) {
      if ((await kept()).includes(sourceId)) await ask('/api/user/collect/doCollect', { sourceId, sourceType }).catch(() => {})
    }
  }
  const first = async <Key extends string>(path: string, key: Key) =>
    (await ask<Feed<Record<Key, string>>>(path, { type: '', pageNum: 1, pageSize: 1 })).list[0]![key]
  const partyId = await first('/api/v2/index/party-list', 'partyId')
  const dynamicId = await first('/api/find/dynamic-list', 'dynamicId')
  const talkId = await first('/api/v2/index/talk-list', 'talkId')

  for (const [sourceType, sourceId, address, name] of [
    ['party', partyId, `/pages/party/index?partyId=${partyId}`, /感兴趣/],
    ['dynamic', dynamicId, `/pages/dynamic/index?dynamicId=${dynamicId}`, /^收藏/],
    ['talk-group', talkId, `/pages/partyWish/view?groupId=${talkId}`, /感兴趣/],
  ] as const) {
    await page.goto(address)
    await expect(button(name)).toHaveAttribute('aria-pressed', 'false')
    // Marks it behind the page, whose button still says "false". The click means "mark this", so
    // it must end as marked and not be toggled off.
    await ask('/api/user/collect/doCollect', { sourceId, sourceType })
    await button(name).click()
    await expect(button(name)).toHaveAttribute('aria-pressed', 'true')
    expect(await kept()).toContain(sourceId)
  }

  await page.goto('/pages/user/fav/index')
  await expect(page.getByRole('article')).toHaveCount(3)
  // One of the three rows shown is already gone at the service. Removing it again from the stale
  // page must not bring it back.
  await ask('/api/user/collect/doCollect', { sourceId: dynamicId, sourceType: 'dynamic' })
  await button('取消收藏').evaluateAll((removals) => removals.forEach((removal) => (removal as HTMLElement).click()))
  await expect(page.getByRole('article')).toHaveCount(0)
  expect(await kept()).toEqual([])
})

test('several rows switched in a row all count', async ({ page, context, server }) => {
  await server.signIn(context, '13800000002')
  await page.goto('/pages/community/setting/card/index?communityId=2000000000000000001')
  const shown = page.getByRole('checkbox', { name: '展示', checked: true })
  await expect(shown).toHaveCount(2)
  // Clicks the boxes within one script run, so the second click does not wait for the first to be
  // saved. Clicking through the locator would also lose boxes on the way, since it matches checked
  // ones only.
  await shown.evaluateAll((boxes) => boxes.forEach((box) => (box as HTMLElement).click()))
  await expect(shown).toHaveCount(0)
  await page.reload()
  await expect(shown).toHaveCount(0)
})
