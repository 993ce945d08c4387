/*
 * Serves the fixed catalogues and parameters that the app asks for: professions, tags, regions,
 * form items, links, fees and limits. The catalogues are built once on loading, with ids derived
 * from position, and other code turns ids into names and back through the exported helpers.
 * Parameters are built anew for the origin of each request, and all of them are text, so whoever
 * calculates with `param` must convert them. Apart from that, it keeps the one version offer in
 * the database and hands out a signed package.
 */
import { configApi } from '@/api/configApi'
import { table } from '@/runtime/table'
import type { CheckVersion } from '@contracts/config'
import { createPrivateKey, sign } from 'node:crypto'
import { icons, iconUrl } from '../art'
import type { Family } from '../core'
import { regionOf, regions } from '../map/regions'
import { refuse } from '../refusal'
import { settings } from '../settings'
import { text } from '../values'

/**
 * The children are names separated by single spaces, so no name can contain one itself.
 */
type Group = [name: string, children: string]

/** Ids follow the position, so that new entries belong at the end. */
const grouped = (groups: Group[]) =>
  groups.map(([name, children], group) => ({
    name,
    children: children.split(' ').map((child, index) => ({ id: String((group + 1) * 100 + index), name: child })),
  }))

/**
 * The first group counts from 100, the second from 200: 产品经理 is '100', 软件开发 '101', 编辑 '200'. A
 * group has room for a hundred names before its ids reach into the next.
 */
const professions = grouped([
  ['互联网', '产品经理 软件开发 设计 运营 数据分析 测试 市场'],
  ['文化传媒', '编辑 记者 导演 摄影师 编剧 插画师 音乐人'],
  ['教育科研', '教师 研究员 留学顾问 学生'],
  ['金融', '银行 证券 保险 会计 审计'],
  ['医疗健康', '医生 护士 药师 心理咨询师 健身教练'],
  ['建筑地产', '建筑师 室内设计 工程管理 景观设计'],
  ['生活服务', '咖啡师 厨师 花艺师 店主 导游'],
  ['制造贸易', '工程师 采购 外贸 供应链'],
  ['公共服务', '公务员 律师 社工 志愿者'],
  ['其他', '自由职业 创业者 其他'],
])

/**
 * Numbered from 100 as well, so an id means something only within its own catalogue: '100' is 慢热
 * here but 产品经理 among the professions.
 */
const userTags = grouped([
  ['性格', '慢热 话痨 乐观 靠谱 好奇心重 完美主义 随遇而安 社恐 社牛'],
  ['运动', '徒步 跑步 骑行 瑜伽 游泳 羽毛球 飞盘 攀岩 滑雪'],
  ['爱好', '桌游 剧本杀 摄影 手作 陶艺 看展 阅读 写作 露营'],
  ['音乐电影', '民谣 摇滚 爵士 古典 文艺片 科幻片 纪录片 Livehouse'],
  ['美食', '咖啡 茶 烘焙 火锅 精酿 素食 探店'],
])

const categoryTags = grouped([
  ['适合', '新手友好 一个人也可以 带上朋友 亲子 可带宠物 英语交流'],
  ['氛围', '轻松 安静 热闹 深度交流 破冰'],
  ['地点', '户外 室内 近地铁 城市中心 周边游'],
  ['费用', '免费 AA制 含餐饮 含装备'],
])

/**
 * No groups here, so ids simply count from 1: 活动策划 is '1', 摄影 '2'.
 */
const specialties = ['活动策划', '摄影', '主持', '领队', '音乐', '设计', '写作', '翻译', '急救'].map((name, index) => ({
  id: String(index + 1),
  name,
}))

/**
 * Pairs of label and hint; every item starts as optional.
 */
const formItems = [
  ['性别', '请填写您的性别'],
  ['年龄', '请填写您的年龄'],
  ['所在城市', '请填写您所在的城市'],
  ['职业', '请填写您的职业'],
  ['紧急联系人', '请填写紧急联系人的姓名和电话'],
  ['饮食禁忌', '如有过敏或忌口请说明'],
  ['自我介绍', '用几句话介绍一下自己'],
].map(([name, tips]) => ({ name, tips, type: 'platform' as const, required: 0 }))

/**
 * Maps an id to group and name together, so '201' gives '文化传媒/记者'.
 */
const professionNames = new Map(
  professions.flatMap((group) => group.children.map(({ id, name }) => [id, `${group.name}/${name}`] as const)),
)

/**
 * An unknown id gives empty text, not an error.
 */
export const professionName = (id: string) => professionNames.get(id) ?? ''
/**
 * Not the reverse of `professionName`: it takes the bare name, so '记者' gives '201', while
 * '文化传媒/记者' finds nothing and gives ''. If two groups held the same name, the first would win.
 */
export const professionId = (name: string) =>
  professions.flatMap(({ children }) => children).find((profession) => profession.name === name)?.id ?? ''

const tags = userTags.flatMap(({ children }) => children)
/** The record's two texts for these tags, by id or name, each once; what the catalogue doesn't know is left out. */
export const tagsOf = (key: 'id' | 'name', values: string[]) => {
  // The set drops repeats, and an empty array makes `flatMap` drop what isn't found: ids '101',
  // '999', '101' leave only 话痨. Both texts come from this one list, so the n-th name belongs to
  // the n-th id.
  const found = [...new Set(values)].flatMap((value) => tags.find((tag) => tag[key] === value) ?? [])
  return { tag: found.map(({ name }) => name).join(','), tagId: found.map(({ id }) => id).join(',') }
}

/** The person who answers for the service; part of the demo world. */
export const SERVICE_USER = '1000000000000000001'

/** Links lead to the pages of the server that was asked; `isShare` tells them that they were shared. */
const params = (origin: string) => table<string>({
  'party.homepage.h5.url': `${origin}/pages/party/index?isShare=1&partyId=`,
  'party.session.homepage.h5.url': `${origin}/pages/party/index?sessionId=`,
  'party.group.homepage.h5.url': `${origin}/pages/party/groupDeatil/index?groupId=`,
  'talk.group.homepage.h5.url': `${origin}/pages/partyWish/view?groupId=`,
  'dynamic.homepage.h5.url': `${origin}/pages/dynamic/index?isShare=1&dynamicId=`,
  'user.homepage.h5.url': `${origin}/pages/user/index?userId=`,
  'community.homepage.h5.url': `${origin}/pages/community/index?communityId=`,
  'site.homepage.h5.url': `${origin}/pages/site/index?siteId=`,
  'promote.user.url': `${origin}/pages/promote/index`,
  'promote.zorvi.card.url': `${origin}/pages/promote/zorviCard/index`,
  'ios.download.url': `${origin}/`,
  'android.download.url': `${origin}/local/package`,
  'h5.website': `${origin}/c/`,
  'link.default.icon': origin + iconUrl('链接'),

  'party.max.player': '2999',
  'party.ticket.service.fee.rate': '0.05',
  'party.refund.ticket.fee.rate': '0.05',
  'asset.recharge.min.amount': '10',
  'asset.recharge.max.amount': '9999',
  'asset.withdraw.fee.rate': '0.006',
  'asset.withdraw.fee.min.amount': '2',

  'promote.pelbo.pay.cash.rate': '10',
  'promote.pelbo.exchange.cash.rate': '10',
  'promote.user.award.pelbo': '10',
  'promote.user.award.zorvi.card': '3',
  'promote.commission.a.rate': '0.2',
  'promote.commission.b.rate': '0.1',
  'promote.zorvi.card.active.cash.price': '99',
  'promote.zorvi.card.active.pelbo.price': '990',
  'promote.zorvi.card.share.cash.price': '69',
  'promote.zorvi.card.share.pelbo.price': '690',

  'user.address.book.sms.text': '我在Velmora认识了很多有趣的人,一起来玩吧:#URL#',
  'apply.site.contact.user.id': SERVICE_USER,
  'apply.site.contact.email': 'hello@velmora.example',
  'apply.site.contact.phone': '13800000001',
  'apply.site.contact.qq': '10000001',
  'apply.site.contact.weixin': 'velmora-service',
})

/** For the server's own arithmetic; the links among the parameters mean nothing here. */
export const param = (name: string) => params('')[name]

export const configuration: Family = ({ api, db, http, local }) => {
  // The table has no key; that it holds one row at most is up to the route that writes it.
  db.schema('create table if not exists version (state text, updateType text, downloadUrl text, version text)')

  api.on(configApi.getProfessionList, { open: true }, () => professions)
  api.on(configApi.getRegionList, { open: true }, () => regions)
  api.on(configApi.getForwardImages, { open: true }, () => ['/static/img/share/fenxiang.png'])
  api.on(configApi.getUserTagList, { open: true }, () => userTags)
  api.on(configApi.getSpecialtyList, { open: true }, () => specialties)
  api.on(configApi.getFormItem, { open: true }, () => formItems)
  api.on(configApi.getCategoryTagsList, { open: true }, () => categoryTags)

  // The origin is that of the request, so the links work under whatever address the server was
  // reached by.
  api.on(configApi.getConfigParams, { open: true }, ({ origin }) => params(origin))
  api.on(configApi.getLinkList, { open: true }, () => {
    // The names are the keys of `icons`, so an icon added there shows up here by itself.
    const children = (Object.keys(icons) as (keyof typeof icons)[]).map((name) => ({ name, icon: iconUrl(name) }))
    return [{ name: '常用', children }]
  })

  /** Nothing is fetched from outside: but for one, a page goes by the name of its site. */
  api.on(configApi.getDomainName, ({ body }) => {
    const address = text(body.url)
    // `new URL` throws on what it can't parse, which would look like a failure of the server; this
    // way the user is told what is wrong.
    if (!URL.canParse(address)) refuse('请输入正确链接')
    const { hostname } = new URL(address)
    if (hostname === 'weather.example.com') return { title: '山区天气预报', favicon: iconUrl('地图') }
    // Only the host is left as the title; path, query and port are dropped.
    return { title: hostname }
  })

  api.on(configApi.getRegionId, { open: true }, ({ body }) => regionOf(text(body.address)))

  // With no offer stored, the app is told that it is up to date.
  api.on(configApi.getCheckVersion, { open: true }, () =>
    db.one<CheckVersion>('select * from version') ?? { state: 'latest', updateType: '', downloadUrl: '', version: '' })

  /** Offers an update, so that its dialog can be seen. */
  local.post('/local/version', ({ body }) => {
    // Clears the former offer first, since the check reads a single row without any order.
    db.run('delete from version')
    db.insert('version', {
      state: text(body.state), updateType: text(body.updateType),
      downloadUrl: text(body.downloadUrl), version: text(body.version),
    })
  })

  /** An update package, which ends in its signature. */
  http.get('/local/package', async (_, reply) => {
    const content = Buffer.from('Velmora')
    // The setting holds the private key as base64 of its PKCS#8 DER form.
    const key = createPrivateKey({ key: Buffer.from(settings.updateKey, 'base64'), format: 'der', type: 'pkcs8' })
    // This encoding puts the two numbers of an EC signature side by side at a fixed length, where
    // DER would vary. A reader can therefore cut the signature off the end without a length field.
    const signature = sign('sha256', content, { key, dsaEncoding: 'ieee-p1363' })
    // Only the content is signed, so a check must split off the signature before it hashes the
    // rest.
    return reply.type('application/octet-stream').send(Buffer.concat([content, signature]))
  })
}
