/*
 * Keeps what a community calls its owner, its admins and its guests. `choices` puts the platform's
 * titles and the community's own into one list, and choosing, creating and listing all go through
 * it. The chosen name is stored per community and role; where none is, `roleTitle` falls back on
 * the platform's first. Every change passes `editable`, which asks for the owner where the owner's
 * title is concerned and for a manager otherwise.
 */
import { communityApi } from '@/api/communityApi'
import type { CommunityRole, RoleTitle } from '@contracts/community'
import { longest } from '@contracts/lengths'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'
import { needed, text } from '../values'
import { findCommunity } from './community'
import { managed, owned } from './rights'

/**
 * The roles that carry a title; plain members have none.
 */
type Titled = 'quanzhu' | 'admin' | 'special'

/** What every community can call them; the first is what they are called at first. */
const platform: Record<Titled, string[]> = {
  quanzhu: ['圈主', '主理人', '会长', '发起人', '领队'],
  admin: ['副管理', '管理员', '副会长', '助理', '执行'],
  special: ['嘉宾', '特邀嘉宾', '顾问', '讲师', '老朋友'],
}

interface Custom {
  id: string
  communityId: string
  role: Titled
  name: string
}

/**
 * `hasOwn` rather than `in`, so that a name every object inherits, such as 'constructor', isn't
 * taken for a role.
 */
const isTitled = (role: string): role is Titled => Object.hasOwn(platform, role)
/**
 * Narrows a role that came from outside, or refuses; past it, `platform[role]` is sure to exist.
 */
const titled = (role: unknown) => {
  const found = text(role)
  return isTitled(found) ? found : refuse('该身份没有头衔')
}

/** What a community calls somebody of this role; nothing for its plain members. */
export const roleTitle = ({ db }: Core, communityId: string, role: CommunityRole) => {
  // Must come before the lookup below, since `platform` has no entry for a plain member.
  if (!isTitled(role)) return ''
  const chosen = db.one<{ name: string }>('select name from communityTitle where communityId = ? and role = ?', communityId, role)
  return chosen?.name ?? platform[role][0]!
}

/** What communities call those who run them and their guests. */
export const titles: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists communityTitle (communityId text, role text, name text, primary key (communityId, role));
    create table if not exists communityCustomTitle (id text primary key, communityId text, role text, name text);
  `)

  // Platform ids are made of role and position, so 'admin-2' is 管理员; moving an entry would change
  // what its id means. A community's own titles follow in the order they were added.
  const choices = (communityId: string, role: Titled): RoleTitle[] => [
    ...platform[role].map((name, index) => ({ id: `${role}-${index + 1}`, name, type: 'platform' as const })),
    ...db.all<Custom>('select * from communityCustomTitle where communityId = ? and role = ? order by rowid', communityId, role)
      .map(({ id: own, name }) => ({ id: own, name, type: 'custom' as const })),
  ]

  /** The owner's title is the owner's to choose. */
  const editable = (userId: string, communityId: string, role: Titled) =>
    (role === 'quanzhu' ? owned : managed)(core, communityId, userId)

  api.on(communityApi.getCommunityRole, { open: true }, ({ params }) => {
    const { communityId } = findCommunity(db, params.id)
    // The answer doesn't name the roles, so their order is part of it: guest, owner, admin.
    return (['special', 'quanzhu', 'admin'] as const).map((role) => ({ title: roleTitle(core, communityId, role) }))
  })

  api.on(communityApi.getCommunityTitle, ({ params }) =>
    choices(findCommunity(db, params.first).communityId, titled(params.second)))

  api.on(communityApi.setTitleUpdate, ({ userId, body }) => {
    const [communityId, role] = [text(body.communityId), titled(body.role)]
    editable(userId, communityId, role)
    // Looked up only among the choices of this community and role, so the id of another
    // community's title finds nothing and is refused. Id and type must both match.
    const chosen = choices(communityId, role).find((title) => title.id === text(body.id) && title.type === body.type)
    // Kept as text: deleting the title later renames nobody.
    db.run('insert or replace into communityTitle values (?, ?, ?)', communityId, role, (chosen ?? refuse('请选择头衔')).name)
  })

  api.on(communityApi.setTitleCustomCreate, { stands: (id) => db.one('select 1 from communityCustomTitle where id = ?', id) }, ({ userId, body, newId }) => {
    const [communityId, role] = [text(body.communityId), titled(body.role)]
    editable(userId, communityId, role)
    const name = needed(body.name, '请输入新的头衔名称')
    // Spread into code points, so that an emoji beyond the basic plane counts as one character
    // where `length` would say two.
    if ([...name].length > longest.communityTitle) refuse(`头衔限${longest.communityTitle}个字符`)
    // Compared with the platform's titles too, but within this role only: admins and guests may
    // bear the same name.
    if (choices(communityId, role).some((title) => title.name === name)) refuse('该头衔已存在')
    db.insert('communityCustomTitle', { id: newId(), communityId, role, name })
  })

  api.on(communityApi.setTitleCustomDelete, ({ userId, body }) => {
    // The request only names the title; whose it is comes from the stored row, and the right to
    // delete is checked against that.
    const custom = db.one<Custom>('select * from communityCustomTitle where id = ?', text(body.id))
    // An id that is already gone is no error, so deleting twice succeeds.
    if (!custom) return
    editable(userId, custom.communityId, custom.role)
    db.run('delete from communityCustomTitle where id = ?', custom.id)
  })
}
