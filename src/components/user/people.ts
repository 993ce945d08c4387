import { userApi } from '@/api/userApi'
import { go } from '@/common/navigation'
import { remembered, together } from '@/common/reading'
import { isOn, queryParams, tagsIn } from '@/common/utils'
import { table } from '@/runtime/table'
import type { Id } from '@contracts/common'
import type { SignUpForm } from '@contracts/form'
import type { AvatarInfo, Sex } from '@contracts/user'

/** A row of any list of people, as far as the shared rows read it. */
export interface PersonRow {
  userId: Id
  avatar?: string
  nickname?: string
  /** Tag names joined by ",". */
  tag?: string
  communityId?: Id
  communityName?: string
}

export interface MemberRow extends PersonRow {
  address?: string
  distance?: number | string
  form?: SignUpForm | null
}

/** A list shows many people at once: they are asked for together, and once for picture and badges. */
export const readAvatarInfo = remembered(
  together<AvatarInfo>((ids) => userApi.getUserAvatarList(ids.join(',')), ({ userId }) => userId),
  500,
)

const sexIcons = table<string>({
  secrecy: '/static/img/common/sex_secrecy.png',
  male: '/static/img/common/sex_male.png',
  female: '/static/img/common/sex_female.png',
})

export const sexIcon = (sex: Sex) => sexIcons[sex] ?? '/static/sex_1.png'

export const zorviIcon = '/static/img/common/auth_icon.png'
export const realNameIcon = '/static/img/common/auth_master_icon.png'
export const isZorviMember = (info?: AvatarInfo) => info !== undefined && isOn(info.zorviMember)
export const isRealName = (info?: AvatarInfo) => info !== undefined && isOn(info.realState)

/** The avatar has room for one badge. */
export const cornerBadge = (info: AvatarInfo) => {
  if (isZorviMember(info)) return zorviIcon
  return isRealName(info) ? realNameIcon : sexIcon(info.sex)
}

export const firstTags = (tag?: string) => tagsIn(tag).slice(0, 3).join('·')

export const openUser = (userId: Id) => void go.navigateTo('/pages/user/index', queryParams({ userId }))

/** Who has a card in the community is shown there by it. */
export const openMemberCard = (userId: Id, communityId: Id) =>
  void go.navigateTo('/pages/community/card/view', queryParams({ userId, communityId }))
