/*
 * Stores the links a community puts on its home page and serves them in two ways: visitors get
 * those that are displayed, managers get all of them. Every change first passes `managed` and then
 * works on the community id that this returns. `fields` checks what is written, both on creating
 * and on editing, and `row` strips the internal columns from what is sent out. Order is by weight,
 * set on creation and changed by `reorder`.
 */
import { communityApi } from '@/api/communityApi'
import type { ShowWindowLink } from '@contracts/community'
import { longest } from '@contracts/lengths'
import { iconUrl } from '../art'
import type { Family } from '../core'
import { missing, refuse } from '../refusal'
import { lookingFor, needed, paged, text } from '../values'
import { reorder } from './cards'
import { managed, rightsIn } from './rights'
import { communities } from './seed'

/**
 * The stored row: what is sent out, plus two columns that stay on the server.
 */
interface Row extends ShowWindowLink {
  communityId: string
  /**
   * Place in the list, lowest first; equal weights fall back on the order of insertion.
   */
  weight: number
}

/** The links that a community shows on its home: shops, shows, whatever lies outside. */
export const showWindows: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists communityWindow (
      linkId text primary key, communityId text, cover text, title text, icon text, link text, price text,
      displayState integer, weight integer
    );
    create index if not exists communityWindowOf on communityWindow (communityId);
  `)

  // Builds the columns that can be written from a request. Id, community, weight and display state
  // aren't among them, so a body can't set those here.
  const fields = (body: Record<string, unknown>) => {
    const price = text(body.price).trim()
    // Whole numbers of one to seven digits, so '12.5' and '-1' are refused. An empty price passes
    // and is stored as '0'.
    if (price && !/^\d{1,7}$/.test(price)) refuse('请输入整数')
    return {
      link: needed(body.link, '请输入链接', longest.link),
      cover: needed(body.cover, '请上传封面', 1000),
      title: needed(body.title, '请输入标题', longest.title),
      icon: text(body.icon, 1000),
      price: price || '0',
    }
  }
  // `where` becomes part of the SQL, so pass only conditions written in code; the default '1' is
  // true for every row.
  const rows = (communityId: string, where = '1') =>
    db.all<Row>(`select * from communityWindow where communityId = ? and ${where} order by weight, rowid`, communityId)
  const row = ({ communityId: _, weight: __, ...link }: Row): ShowWindowLink => link
  /** Of this community, so that nobody reaches into another one. */
  const find = (communityId: string, linkId: unknown) =>
    db.one<Row>('select * from communityWindow where communityId = ? and linkId = ?', communityId, text(linkId)) ?? missing('链接')

  api.on(communityApi.getWindowList, { open: true }, ({ userId, body }) => {
    // Whoever may not look inside gets an empty page rather than a refusal.
    const { community, maySee } = rightsIn(core, text(body.communityId), userId)
    return paged(body, maySee ? rows(community.communityId, 'displayState = 1') : [], row)
  })

  api.on(communityApi.setWindowList, ({ userId, body }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    // Filtered before paging, so that the pages are made of matches only.
    const holds = lookingFor(body.keyword)
    return paged(body, rows(communityId).filter(({ title }) => holds(title)), row)
  })

  api.on(communityApi.getWindowData, ({ userId, params: { first: communityId, second: linkId } }) => {
    // The right is checked before the link is looked up, and the link must belong to that same
    // community.
    managed(core, communityId, userId)
    return row(find(communityId, linkId))
  })

  api.on(communityApi.setCreateWindow, { stands: (id) => db.one('select 1 from communityWindow where linkId = ?', id) }, ({ userId, body, newId }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    // The rows come sorted by weight, so the last has the highest: after 1, 2 and 5 the new link
    // gets 6, in an empty window 1. Hidden links count as well.
    const weight = (rows(communityId).at(-1)?.weight ?? 0) + 1
    db.insert('communityWindow', { linkId: newId(), communityId, ...fields(body), displayState: 1, weight })
  })

  api.on(communityApi.setEditWindow, ({ userId, body }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    const stored = find(communityId, body.linkId)
    // What the request leaves out keeps its stored value, and the merged whole is checked again.
    // Only the five picked columns are written, so weight and display state survive an edit.
    const { link, cover, title, icon, price } = fields({ ...stored, ...body })
    db.run('update communityWindow set link = ?, cover = ?, title = ?, icon = ?, price = ? where linkId = ?', link, cover, title, icon, price, stored.linkId)
  })

  api.on(communityApi.setDeleteWindow, ({ userId, body }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    // Bound to the community as well as to the link, so a foreign id deletes nothing; an unknown
    // one passes without an error.
    db.run('delete from communityWindow where communityId = ? and linkId = ?', communityId, text(body.linkId))
  })

  api.on(communityApi.setShowWindow, ({ userId, body }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    const { linkId, displayState } = find(communityId, body.linkId)
    // Flips between 1 and 0. It is a toggle, so sending the request twice restores the first
    // state; the new state is returned for the caller to show.
    const next = 1 - Number(displayState)
    db.run('update communityWindow set displayState = ? where linkId = ?', next, linkId)
    return next
  })

  api.on(communityApi.setWindowSort, ({ userId, body }) => {
    const { communityId } = managed(core, text(body.communityId), userId).community
    reorder(core, 'communityWindow', 'linkId', communityId, body.recordList)
  })

  core.seed(() => {
    // Title and price; a price of 0 also decides on the album icon instead of the shop's.
    const goods = [['成员手绘地图', 39], ['周末活动的照片集', 0], ['社群帆布袋', 59], ['装备团购清单', 0]] as const
    communities.slice(0, 5).forEach(({ communityId, picture }, place) => goods.forEach(([title, price], index) => {
      // Asks for the community's picture in another size by replacing the size in its address:
      // '-800x800' would become '-600x400'. Without such a part the address stays as it is.
      const cover = picture.url.replace(/-\d+x\d+/, '-600x400')
      // The fourth link of each community starts hidden (index 3), so that managers have something
      // visitors don't see.
      db.insert('communityWindow', {
        linkId: core.id(), communityId, cover, title, price: String(price), icon: iconUrl(price ? '商店' : '相册'),
        link: `https://www.example.com/${place}/${index}`, displayState: Number(index < 3), weight: index + 1,
      })
    }))
  })
}
