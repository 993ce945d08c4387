/*
 * Answers the lists of a community's people: owner, deputies, special and ordinary members, and
 * for managers also the muted, lapsed, departed and possible successors. Most lists start from
 * peopleOf, are narrowed by right and keyword, and are cut into pages last, so that totals count
 * just what the viewer may find. Two shapes of row come out: the plain one, and the managers' one
 * with mute and sign-up answers. Rights and lapsed terms are worked out anew on each request.
 */
import { communityApi } from '@/api/communityApi'
import type { CommunityMember } from '@contracts/community'
import type { SignUpForm } from '@contracts/form'
import type { Context, Core, Family } from '../core'
import { distanceToPerson } from '../map/places'
import { brief, findUser, regionOnly, relationship, type User } from '../user/user'
import { lookingFor, paged, text } from '../values'
import type { Member } from './community'
import { hasLapsed } from './membership'
import { knowsMember, managed, rightsIn } from './rights'
import { seedPeople } from './seedPeople'

/**
 * A user's own columns joined with those of the membership. The alias is the nickname used in this
 * community, renamed because the user has a nickname too; form is still JSON text.
 */
type Person = User & Pick<Member, 'role' | 'forbiddenState' | 'weight'> & { alias: string; form: string }

/**
 * The condition and the order become part of the SQL text, so pass only strings fixed in the code,
 * never anything from a request. The left join keeps people who answered no form; they get '{}'.
 */
const peopleOf = ({ db }: Core, communityId: string, where = '1', order = 'weight, joinTime, userId') =>
  db.all<Person>(`select user.*, role, forbiddenState, weight, member.nickname alias, coalesce(answers.form, '{}') form
    from communityMember member join user using (userId) left join communityForm answers using (communityId, userId)
    where communityId = ? and ${where} order by ${order}`, communityId)

/** Why somebody may not take the community over; empty where they may. */
export const handoverObstacle = (core: Core, communityId: string, { userId, forbiddenState }: Pick<Member, 'userId' | 'forbiddenState'>) => {
  // The mute is checked first, so somebody both muted and lapsed reads about the mute.
  if (forbiddenState) return '该成员正在禁言中,无法接管社群'
  return hasLapsed(core, communityId, userId) ? '该成员会员已到期,续费后方可接管社群' : ''
}

/** The people of a community, as those who run it and its members see them. */
export const communityPeople: Family = (core) => {
  const { api, db, now } = core

  // Matches the nickname or the alias. Rows of people who have left carry no alias and are matched
  // by nickname alone.
  const finds = (asked: unknown) => {
    const holds = lookingFor(asked)
    return ({ nickname, alias = '' }: { nickname: string; alias?: string }) => holds(nickname, alias)
  }

  // Turns '{}' into undefined, so that people without answers get no form in their row and aren't
  // counted in memberFormNum.
  const answersOf = ({ form }: Person) => {
    const answers = JSON.parse(form) as SignUpForm
    return Object.keys(answers).length ? answers : undefined
  }

  // Takes a bare user, so it serves those who have left as well. The mute is always given as 0
  // here; only managedRow puts in the real one.
  const row = ({ userId: viewer, terminal }: Context<object>, person: User): CommunityMember => ({
    ...brief(person, now()),
    relationship: relationship(db, viewer, person.userId),
    tag: person.tag,
    textIntroduce: person.textIntroduce,
    address: regionOnly(person.address),
    distance: distanceToPerson(terminal, person),
    forbiddenState: 0,
  })

  /** Who is muted, and what they wrote when joining, is for those who run the community. */
  const managedRow = (context: Context<object>, person: Person): CommunityMember => {
    const form = answersOf(person)
    return { ...row(context, person), forbiddenState: person.forbiddenState, ...(form && { form }) }
  }

  // Refuses nobody for not being a manager, but picks the row by the viewer's right. memberFormNum
  // counts all matches, not just the page, and is 0 for others than managers.
  const shown = (context: Context<{ communityId: string; keyword?: string }>, people: Person[]) => {
    const { isManager } = rightsIn(core, text(context.body.communityId), context.userId)
    const found = people.filter(finds(context.body.keyword))
    return {
      ...paged(context.body, found, (person) => (isManager ? managedRow : row)(context, person)),
      addParams: { memberFormNum: isManager ? found.filter(answersOf).length : 0 },
    }
  }

  // For whoever sees the community

  api.on(communityApi.getManageQuanZhu, (context) => {
    const communityId = context.params.id
    rightsIn(core, communityId, context.userId)
    // Relies on the community having an owner; with none there would be no first row to read.
    return row(context, peopleOf(core, communityId, "role = 'quanzhu'")[0]!)
  })
  // Unlike the two lists below, this one isn't filtered by knowsMember: deputies are listed even
  // if they keep their membership to themselves.
  api.on(communityApi.getManageAdminList, (context) =>
    shown(context, peopleOf(core, text(context.body.communityId), "role = 'admin'")))
  // Filters before paging, so neither the rows nor the total give away a member whom the viewer
  // may not know of.
  const known = (communityId: string, viewer: string, role: 'special' | 'member', order?: string) =>
    peopleOf(core, communityId, `role = '${role}'`, order).filter(({ userId }) => knowsMember(core, communityId, viewer, userId))
  api.on(communityApi.getManageSpecialList, (context) =>
    shown(context, known(text(context.body.communityId), context.userId, 'special')))

  api.on(communityApi.getManageMemberList, (context) => {
    const communityId = text(context.body.communityId)
    // Whose membership has run out stands in a list of their own.
    const people = known(communityId, context.userId, 'member', 'joinTime desc, userId')
      .filter(({ userId }) => !hasLapsed(core, communityId, userId))
    if (context.body.type !== 'distance') return shown(context, people)
    // Whoever has no distance counts as infinitely far and comes last.
    const away = (person: Person) => Number(distanceToPerson(context.terminal, person) || Infinity)
    // Two without a distance give Infinity - Infinity, which is NaN; the 0 makes them equal, and
    // the stable sort leaves them newest first. Distances of 300, none and 120 come out as 120,
    // 300, none.
    const byDistance = people.map((person) => ({ person, metres: away(person) })).sort((one, other) => one.metres - other.metres || 0)
    return shown(context, byDistance.map(({ person }) => person))
  })

  // For those who run it

  const managedList = (context: Context<{ communityId: string; keyword?: string }>, read: (communityId: string) => Person[]) => {
    const communityId = text(context.body.communityId)
    managed(core, communityId, context.userId)
    return paged(context.body, read(communityId).filter(finds(context.body.keyword)), (person) => managedRow(context, person))
  }

  api.on(communityApi.getForbiddenList, (context) =>
    managedList(context, (communityId) => peopleOf(core, communityId, 'forbiddenState = 1')))
  // Looks through all roles, so a lapsed deputy or special member stands here and in the list of
  // their role too. The owner never does.
  api.on(communityApi.getExpireList, (context) =>
    managedList(context, (communityId) => peopleOf(core, communityId).filter(({ userId }) => hasLapsed(core, communityId, userId))))

  api.on(communityApi.getQuitList, (context) => {
    const communityId = text(context.body.communityId)
    managed(core, communityId, context.userId)
    // Those who left have no membership row any more, hence no role, mute or answers: even
    // managers get the plain row.
    const people = db.all<User>(`select user.* from communityPast join user using (userId)
      where communityId = ? order by leaveTime desc, userId`, communityId)
    return paged(context.body, people.filter(finds(context.body.keyword)), (person) => row(context, person))
  })

  api.on(communityApi.getAdminSpecialMemberList, (context) => {
    const communityId = text(context.body.communityId)
    managed(core, communityId, context.userId)
    // A comparison yields 0 or 1 and 0 sorts first: deputies give 0,1, special members 1,0 and
    // ordinary ones 1,1, hence that order. Weight decides only within a role.
    const people = peopleOf(core, communityId, "role <> 'quanzhu'", "role <> 'admin', role <> 'special', weight, joinTime, userId")
    return paged(context.body, people.filter(finds(context.body.keyword)), (person) => {
      // Those who can't take over stay in the list with the reason. zorviMember goes along as a
      // field of its own and doesn't affect handoverAvailable.
      const handoverMessage = handoverObstacle(core, communityId, person)
      return { ...managedRow(context, person), handoverMessage, handoverAvailable: !handoverMessage, zorviMember: findUser(db, person.userId)!.zorviMember }
    })
  })

  core.seed(() => seedPeople(core))
}
