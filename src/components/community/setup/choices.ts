/*
 * Holds the options offered when a community is set up, and converts rebates between the fraction
 * that is stored and the tenths that are shown. A stored 0.85 is found on the wheel as `8.5` by
 * `tenthOf`, and `fractionOf` turns that entry back into `0.85`.
 */
import type { CommunityPrices, FeeDuration, JoinInfo } from '@contracts/community'

export const feeChoices = [{ title: '免费', key: 0 }, { title: '收费', key: 1 }]

export const privacyChoices = [
  { title: '公开', tip: '任何人都能查看社群内容', key: 'public' },
  { title: '非公开', tip: '只有成员才能查看社群内容', key: 'private' },
]

/** Where only managers and guests invite. */
export const invitedPrivacyChoices = [
  { title: '公开', tip: '在大厅展示,但必需管理或嘉宾邀请才可加入', key: 'public' },
  { title: '非公开', tip: '不在大厅展示,必须管理或嘉宾邀请才可加入', key: 'private' },
]

export const checkChoices = [
  { title: '无需审核', tip: '申请后可直接加入', key: '0' },
  { title: '审核', tip: '加入社群需通过审核', key: '1' },
]

export const showChoices = [
  { title: '可发现', tip: '可在社群列表和搜索栏被发现', key: 'enable' },
  { title: '不可发现', tip: '不可在社群列表和搜索栏被发现', key: 'disable' },
]

/**
 * `hasPrice` goes through this list, so a kind of price missing here wouldn't count as one.
 */
export const prices: { name: keyof CommunityPrices; title: string }[] = [
  { name: 'weekPrice', title: '设置周费' },
  { name: 'monthPrice', title: '设置月费' },
  { name: 'quarterPrice', title: '设置季费' },
  { name: 'yearPrice', title: '设置年费' },
  { name: 'foreverPrice', title: '永久费用' },
]

/**
 * Builds names such as `weekRebate` from the durations and keeps those that `JoinInfo` has; free
 * and unlimited membership have no renewal to rebate.
 */
type Rebate = `${Exclude<FeeDuration, 'forever' | 'free'>}Rebate` & keyof JoinInfo
export const rebates: { name: Rebate; title: string }[] = [
  { name: 'weekRebate', title: '周费续费' },
  { name: 'monthRebate', title: '月费续费' },
  { name: 'quarterRebate', title: '季费续费' },
  { name: 'yearRebate', title: '年费续费' },
]

/** Whether membership can be bought at all. */
export const hasPrice = (record: CommunityPrices) => prices.some(({ name }) => Number(record[name]) > 0)

/** "1.0" to "10.0": how many tenths of the price remain. */
export const tenths = Array.from({ length: 91 }, (_, index) => ((index + 10) / 10).toFixed(1))

/**
 * Keeps one decimal even for whole numbers, 0.8 giving `8.0`, because `tenthOf` looks for exactly
 * the text that `tenths` holds.
 */
const inTenths = (fraction: number | string) => (Number(fraction) * 10).toFixed(1)

/**
 * Cuts only a final `.0`: `8.0` becomes `8`, `10.0` becomes `10`, and `8.5` stays.
 */
export const rebateLabel = (fraction: number | string) => inTenths(fraction).replace(/\.0$/, '')

/** Where the wheel starts; -1 where no entry fits. */
export const tenthOf = (fraction: number | string) => tenths.indexOf(Number(fraction) > 0 ? inTenths(fraction) : '10.0')

/**
 * Two decimals keep every entry exact: `8.5` gives `0.85` and `10.0` gives `1.00`.
 */
export const fractionOf = (tenth: string) => (Number(tenth) / 10).toFixed(2)

/** What may stand at the end of a community's own address. */
export const cleanSuffix = (typed: string) => typed.replace(/[^a-z0-9_]/g, '').slice(0, 15)
