/*
 * Describes as data the profile fields that can be edited, so that one editor can serve them by
 * looking a field up under its key. An entry says where the value is stored and, where it applies,
 * how it is entered: as typed text with a limit on its length, or as a choice from a list that is
 * read when needed. The keys are the app's own names and may differ from the endpoint, as
 * textIntroduce does from text-introduce.
 */
import type { Named } from '@contracts/common'
import { longest } from '@contracts/lengths'
import type { UserInfo } from '@contracts/user'
import { configApi } from '@/api/configApi'
import { table } from '@/runtime/table'

/**
 * Fields with neither text nor choice, such as sex or birthday, tell only their title and
 * endpoint, so their input has to come from elsewhere. Hometown and region share the key regionId
 * and the same list; the endpoint alone tells which of the two is being saved.
 */
interface Field {
  title: string
  /** What `/api/user-update/` calls it. */
  endpoint: 'nickname' | 'sex' | 'birthday' | 'profession' | 'occupation' | 'marriage' | 'hometown' | 'region' | 'school' | 'text-introduce' | 'describe-html'
  /** How long the page stays for its last word. */
  delay?: number
  /** A text that is typed. */
  text?: { key: keyof UserInfo; longest: number; placeholder: string; isLong?: boolean }
  /** One of many, found in two columns. */
  choice?: { key: 'professionId' | 'regionId'; read: () => Promise<{ id?: string; name: string; children?: Named[] }[]> }
}

/** What can be told of oneself, one field a visit. */
export const fields = table<Field>({
  nickname: { title: '昵称', endpoint: 'nickname', text: { key: 'nickname', longest: longest.nickname, placeholder: '请输入昵称' } },
  sex: { title: '性别', endpoint: 'sex' },
  birthday: { title: '生日', endpoint: 'birthday' },
  profession: { title: '行业', endpoint: 'profession', delay: 1000, choice: { key: 'professionId', read: configApi.getProfessionList } },
  occupation: { title: '职业', endpoint: 'occupation', text: { key: 'occupation', longest: longest.occupation, placeholder: '请填写' } },
  marriage: { title: '情感', endpoint: 'marriage', delay: 1000 },
  hometown: { title: '家乡', endpoint: 'hometown', choice: { key: 'regionId', read: configApi.getRegionList } },
  region: { title: '所在地', endpoint: 'region', delay: 1000, choice: { key: 'regionId', read: configApi.getRegionList } },
  school: { title: '添加大学', endpoint: 'school', text: { key: 'school', longest: longest.school, placeholder: '请填写你的大学' } },
  textIntroduce: {
    title: '一句话简介',
    endpoint: 'text-introduce',
    text: {
      key: 'textIntroduce',
      longest: longest.introduction,
      placeholder: '你可以添加个人简介，让大家进一步了解你，比如最近一件开心的事或喜欢的一句话',
      isLong: true,
    },
  },
  describe: { title: '自述', endpoint: 'describe-html', delay: 1000 },
})

/**
 * Pairs of a code and the text shown for it. The const assertion keeps the codes as literal types,
 * so a mistyped one can be caught when compiling.
 */
export const marriages = [
  ['unmarried', '单身'],
  ['in-love', '和ta在一起了'],
  ['engaged', '已订婚'],
  ['txbl', '有同性伴侣'],
  ['tjbl', '有同居伴侣'],
  ['jwz', '交往中,但保留交友空间'],
  ['bjfz', '比较复杂'],
  ['fenshou', '分手'],
  ['divorce', '离婚'],
  ['widowed', '丧偶'],
  ['married', '已婚'],
  ['secrecy', '保密'],
] as const
