import { communityApi } from '@/api/communityApi'
import { publishApi } from '@/api/publishApi'
import type { CommunityPrices, JoinInfo, RoleScope } from '@contracts/community'
import type { Resource } from '@contracts/common'
import { longest } from '@contracts/lengths'
import { verifiedName } from '../identity/authentication'
import { questionsIn } from '../answers'
import type { Family } from '../core'
import { regionName } from '../map/regions'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { list, needed, record, text } from '../values'
import { wordsOf } from '../words'
import { closeContent, type Community } from './community'
import { durations } from './membership'
import { validMemberNum } from './info'
import { managed, owned } from './rights'

type Given = Record<string, unknown>
type Duration = (typeof durations)[number]
type Rebates = Pick<JoinInfo, 'weekRebate' | 'monthRebate' | 'quarterRebate' | 'yearRebate'>

interface Fee {
  feeDuration: Duration
  price: number
  rebate: number
}

/** How much of an introduction cards show. */
const SUMMARY = 60

const flag = (value: unknown) => Number(text(value) === '1' || value === true)

/** One of these, else what holds already. */
const oneOf = <T extends string>(choices: readonly T[], value: unknown, otherwise: T) =>
  choices.find((choice) => choice === value) ?? otherwise

const scopes = ['all', 'only-admin', 'admin-or-special'] as const
const scopeIn = (value: unknown, otherwise: RoleScope) => oneOf<RoleScope>(scopes, value, otherwise)

/** Whole yuan, kept in cents; 0 where the duration isn't offered. */
const priceIn = (value: unknown) => {
  const given = text(value).trim() || '0'
  return /^\d{1,7}$/.test(given) ? Number(given) * 100 : refuse('请输入整数')
}

/** A part of the price, kept in hundredths; 0 while nobody has chosen one. */
const rebateIn = (value: unknown) => {
  const hundredths = Math.round(Number(text(value).trim() || 0) * 100)
  return hundredths === 0 || (hundredths >= 10 && hundredths <= 100) ? hundredths : refuse('续费折扣不正确')
}

const feesIn = (body: Given): Fee[] =>
  durations.map((feeDuration) => ({
    feeDuration, price: priceIn(body[`${feeDuration}Price`]), rebate: rebateIn(body[`${feeDuration}Rebate`]),
  }))

const nameIn = (value: unknown, former = '') => {
  const name = needed(value, '请填写名称')
  return name === former || [...name].length <= longest.communityName ? name : refuse(`名称最长${longest.communityName}字符`)
}

const tagsIn = (value: unknown) => text(value, 200).split(',').filter(Boolean).slice(0, 5).join(',')

const coverIn = (value: unknown): Resource[] =>
  list(value).slice(0, 1).map(record).filter(({ url }) => text(url)).map(({ url, name, scaling }) => ({
    type: 'image' as const, url: text(url, 1000), name: text(name, 500), scaling: text(scaling, 50),
  }))

/** How an introduction begins, for cards that have room for a line. */
const summaryOf = (html: string) =>
  [...wordsOf(html).replace(/\s+/g, ' ')].slice(0, SUMMARY).join('')

/** How a community is founded, and how those who run it change what it is and who may do what. */
export const communitySetup: Family = (core) => {
  const { api, db } = core

  /** The end of a community's own address; nobody else's. */
  const suffixIn = (value: unknown, communityId = '') => {
    const suffix = text(value)
    if (!/^[a-z0-9_]{0,15}$/.test(suffix)) refuse('官网后缀仅支持小写字母、数字和下划线,最长15字符')
    const isTaken = suffix && db.one('select 1 from community where websiteSuffix = ? and communityId <> ? and isDismissed = 0', suffix, communityId)
    return isTaken ? refuse('该官网后缀已被使用') : suffix
  }

  const setFees = (communityId: string, feeState: number, body: Given) => {
    const fees = feesIn(body)
    if (feeState && !fees.some(({ price }) => price)) refuse('至少选择一项付费方式')
    for (const { feeDuration, price, rebate } of fees) {
      db.run('insert or replace into communityFee values (?, ?, ?, ?)', communityId, feeDuration, price, rebate)
    }
  }

  const change = (communityId: string, fields: Partial<Community>) =>
    db.run(`update community set ${Object.keys(fields).map((name) => `${name} = ?`).join(', ')} where communityId = ?`,
      ...Object.values(fields), communityId)

  const exists = (communityId: string) => db.one('select 1 from community where communityId = ? and isDismissed = 0', communityId)

  api.on(publishApi.setCommunityCreate, { stands: exists }, ({ userId, body, newId, isAgain }) => {
    const founder = findUser(db, userId)
    if (!founder?.phone) refuse('请先绑定手机号')
    verifiedName(core, userId)
    if (!founder?.zorviMember) refuse('请先激活Zorvi会员')

    const communityId = newId()
    // Its founder may have handed it on, and members have paid.
    if (isAgain && owned(core, communityId, userId) && validMemberNum(core, communityId)) refuse('社群已创建且有成员加入,请在社群中修改')
    // Who waits to be let in has agreed to its terms, and paid them.
    if (db.one('select 1 from communityCheck where communityId = ? and state = 0', communityId)) refuse('社群已创建且有人申请加入,请在社群中修改')
    const feeState = flag(body.feeState)
    db.put('community', {
      communityId, feeState,
      name: nameIn(body.name),
      avatar: needed(body.avatar, '请上传头像', 1000),
      websiteSuffix: suffixIn(body.websiteSuffix, communityId),
      resourceList: JSON.stringify(coverIn(body.resourceList)),
      tag: tagsIn(body.tag),
      formState: flag(body.formState),
      formItem: JSON.stringify(questionsIn(body.formItem)),
      privacy: oneOf(['public', 'private'], body.privacy, 'public'),
      enableCheck: flag(body.enableCheck),
      show: oneOf(['enable', 'disable'], body.show, 'enable'),
      continueFeeState: 0,
      createTime: core.now(),
    })
    setFees(communityId, feeState, body)
    db.put('communityMember', { communityId, userId, role: 'quanzhu', joinTime: core.now() })
    return { communityId }
  })

  // Two managers may have the same page open: what an update leaves out stays as it is stored.

  // What it is

  const profileOf = ({ name, avatar, resourceList, describe, describeHtml, tag, websiteSuffix, regionId }: Community) => ({
    name, avatar, describe, tag, websiteSuffix, regionId,
    resourceList: JSON.parse(resourceList) as Resource[],
    describeHtml: describeHtml || describe,
    regionName: regionName(regionId),
  })

  api.on(communityApi.getCommunityUpdateInfo, ({ userId, params }) => profileOf(managed(core, params.id, userId).community))

  api.on(communityApi.setCommunityUpdate, ({ userId, body: given }) => {
    const { community } = managed(core, text(given.communityId), userId)
    const { communityId } = community
    const body: Given = { ...profileOf(community), ...given }
    const regionId = text(body.regionId)
    const isRewritten = body.describeHtml !== (community.describeHtml || community.describe)
    const describeHtml = isRewritten ? text(body.describeHtml, longest.richText) : ''
    change(communityId, {
      name: nameIn(body.name, community.name),
      avatar: needed(body.avatar, '请上传头像', 1000),
      resourceList: JSON.stringify(coverIn(body.resourceList)),
      tag: tagsIn(body.tag),
      // Only this one is given up by leaving it out.
      websiteSuffix: suffixIn(given.websiteSuffix, communityId),
      regionId: regionName(regionId) ? regionId : '',
      ...(isRewritten && { describeHtml, describe: summaryOf(describeHtml) }),
    })
  })

  // Who may do what

  api.on(communityApi.getAuthInfo, ({ userId, params }) => {
    const { communityId, publish, comment, dynamicPrivacyRoleCode, invite, shareState, oneDayPublishState, openMemberState, privacy } =
      managed(core, params.id, userId).community
    return { communityId, publish, comment, dynamicPrivacyRoleCode, invite, shareState, oneDayPublishState, openMemberState, privacy }
  })

  api.on(communityApi.setAuthInfoUpdate, ({ userId, body: given }) => {
    const { community } = managed(core, text(given.communityId), userId)
    const body: Given = { ...community, ...given }
    change(community.communityId, {
      publish: scopeIn(body.publish, community.publish),
      comment: scopeIn(body.comment, community.comment),
      dynamicPrivacyRoleCode: scopeIn(body.dynamicPrivacyRoleCode, community.dynamicPrivacyRoleCode),
      shareState: flag(body.shareState),
      oneDayPublishState: flag(body.oneDayPublishState),
    })
  })

  // How people join

  const rulesOf = ({
    communityId, feeState, continueFeeState, joinState, formState, formItem, privacy, enableCheck, show, invite,
  }: Community) => {
    const fees = db.all<Fee>('select * from communityFee where communityId = ?', communityId)
    const each = (part: 'price' | 'rebate', end: string) =>
      Object.fromEntries(durations.map((duration) => [
        duration + end, (fees.find(({ feeDuration }) => feeDuration === duration)?.[part] ?? 0) / 100,
      ]))
    const { foreverRebate: _, ...rebates } = each('rebate', 'Rebate')
    return {
      ...(each('price', 'Price') as unknown as CommunityPrices),
      ...(rebates as unknown as Rebates),
      feeState, continueFeeState, joinState, formState, privacy, enableCheck, show, invite,
      formItem: questionsIn(formItem),
    }
  }

  api.on(communityApi.getJoinInfo, ({ userId, params }) => rulesOf(managed(core, params.id, userId).community))

  api.on(communityApi.setJoinUpdate, ({ userId, body: given }) => {
    const { community } = managed(core, text(given.communityId), userId)
    const body: Given = { ...rulesOf(community), ...given }
    const { communityId, feeState } = community
    const privacy = oneOf(['public', 'private'], body.privacy, community.privacy)
    if (community.privacy === 'private' && privacy === 'public') refuse('为保障社群及成员信息,非公开社群无法修改隐私状态')
    if (privacy !== community.privacy) closeContent(db, communityId)
    setFees(communityId, feeState, body)
    change(communityId, {
      privacy,
      continueFeeState: flag(body.continueFeeState),
      joinState: flag(body.joinState),
      formState: flag(body.formState),
      enableCheck: flag(body.enableCheck),
      show: oneOf<Community['show']>(['enable', 'disable'], body.show, community.show),
      ...(given.formItem !== undefined && { formItem: JSON.stringify(questionsIn(given.formItem)) }),
    })
  })
}
