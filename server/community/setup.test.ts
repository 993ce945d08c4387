import { expect, it } from 'vitest'
import type { CommunityInfo, CommunityPermissions, CommunityProfile, FeePackage, JoinInfo } from '@contracts/community'
import { addDynamic } from '../dynamic/dynamic'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { communities } from './seed'

const found = {
  name: '夜航船', avatar: '/a.jpg', feeState: 1, weekPrice: '0', monthPrice: '30', quarterPrice: 0, yearPrice: 0, foreverPrice: '',
  websiteSuffix: 'night_boat', formState: '1', formItem: '[{"name":"读过吗","tips":"","type":"custom","required":"1"}]',
  privacy: 'public', enableCheck: '1', show: 'enable', resourceList: [], tag: '',
}

const begin = () => {
  const { core } = serve()
  const founder = people.find(({ realState, zorviMember }) => realState === '2' && zorviMember)!.userId
  const other = people.find(({ userId }) => userId !== founder)!.userId
  const owner = as(core, founder)
  const create = (fields = {}) => owner.post('/api/community/create', { ...found, ...fields })
  const read = async <T>(what: string, communityId: string) => (await owner.get(`/api/community/${what}/${communityId}`)).data as T
  return { core, founder, owner, stranger: as(core, other), create, read }
}

it('founds a community for a verified member only, who then runs it', async () => {
  const { core, founder, owner, create, read } = begin()
  const refusals = [
    [{ name: ' ' }, '请填写名称'], [{ avatar: '' }, '请上传头像'], [{ monthPrice: 0 }, '至少选择一项付费方式'], [{ monthPrice: '1e5' }, '请输入整数'],
    [{ websiteSuffix: 'hiking' }, '该官网后缀已被使用'], [{ websiteSuffix: '../x' }, '官网后缀仅支持小写字母、数字和下划线,最长15字符'],
  ] as const
  for (const [fields, words] of refusals) expect((await create(fields)).msg).toBe(words)

  const { communityId } = (await create()).data as { communityId: string }
  const info = (await owner.get(`/api/home-page/community/info/${communityId}`)).data as CommunityInfo
  expect(info).toMatchObject({ name: '夜航船', role: 'quanzhu', feeState: 1, enableCheck: 1, formState: 1, memberNum: 1, memberState: 0 })
  expect(info.website).toMatch(/\/c\/night_boat$/)
  expect((await read<FeePackage[]>('community-fee', communityId)).map(({ price }) => price)).toEqual(['0.00', '30.00', '0.00', '0.00', '0.00'])

  for (const [field, words] of [['zorviMember', '请先激活Zorvi会员'], ['realState', '请先进行实名认证']]) {
    core.db.run(`update user set ${field} = '0' where userId = ?`, founder)
    expect((await create({ websiteSuffix: '' })).msg).toBe(words)
  }
})

it('changes only what each page edits, for managers', async () => {
  const { core, founder, owner, stranger, create, read } = begin()
  const { communityId } = (await create()).data as { communityId: string }
  const pages = ['data', 'auth', 'join']
  for (const page of pages) {
    expect((await stranger.get(`/api/community/${page}-info/${communityId}`)).msg).toBe('非管理权限!')
    expect((await stranger.post(`/api/${page === 'auth' ? '/' : ''}community/${page}-update`, { communityId })).msg).toBe('非管理权限!')
  }

  const permissions = await read<CommunityPermissions>('auth-info', communityId)
  const rules = await read<JoinInfo>('join-info', communityId)
  expect(rules).toMatchObject({ monthPrice: 30, monthRebate: 0, formItem: [{ name: '读过吗' }] })
  const update = async (fields: object) =>
    (await owner.post('/api/community/join-update', { communityId, ...rules, formItem: JSON.stringify(rules.formItem), ...fields })).msg
  const dynamicId = addDynamic(core, { userId: founder, communityId, content: '今晚有雾' })
  const seen = async () => !!(await stranger.get(`/api/home-page/dynamic/${dynamicId}`)).data
  expect(await seen()).toBe(true)
  expect(await update({ privacy: 'private', monthRebate: 0.85, continueFeeState: 1, feeState: 0, invite: 'all' })).toBe('success')
  expect(await seen()).toBe(false)
  expect(await update({ privacy: 'public' })).toContain('无法修改隐私状态')
  expect(await update({ privacy: 'private', monthPrice: 0 })).toBe('至少选择一项付费方式')
  expect(await read('join-info', communityId)).toMatchObject({ feeState: 1, invite: rules.invite, monthRebate: 0.85, privacy: 'private' })

  // Opened before the community became private.
  await owner.post('/api//community/auth-update', { ...permissions, publish: 'only-admin', invite: 'all', shareState: 0 })
  expect(await read('auth-info', communityId)).toEqual({ ...permissions, publish: 'only-admin', shareState: 0, privacy: 'private' })

  const profile = await read<CommunityProfile>('data-info', communityId)
  const describeHtml = '<p>夜里&amp;船上</p><p>读书</p>'
  await owner.post('/api/community/data-update', { communityId, ...profile, describeHtml, websiteSuffix: '' })
  expect(await read('data-info', communityId)).toEqual({ ...profile, websiteSuffix: '', describeHtml, describe: '夜里&船上 读书' })

  // What lists tell of it holds no part of a tag or of a character.
  const wordsOf = async (story: string) => {
    await owner.post('/api/community/data-update', { communityId, describeHtml: story })
    const { list } = (await owner.post('/api/user/community/manage-list')).data as { list: { communityId: string; describeHtml: string }[] }
    return list.find((row) => row.communityId === communityId)?.describeHtml
  }
  expect(await wordsOf('<p><img src="https://files.example/picture.png"></p>'.repeat(100))).toBe('')
  expect(await wordsOf(`<p>a${'😀'.repeat(70)}</p>`)).toBe(`a${'😀'.repeat(59)}`)

  // What a page leaves out was not changed there.
  const pagesNow = () => Promise.all(pages.map((page) => read<object>(`${page}-info`, communityId)))
  const [data, auth, join] = await pagesNow()
  const changed = [['/community/data', { name: '新名' }], ['//community/auth', { shareState: 1 }], ['/community/join', { weekPrice: 9 }]] as const
  for (const [path, fields] of changed) expect((await owner.post(`/api${path}-update`, { communityId, ...fields })).msg).toBe('success')
  expect(await pagesNow()).toEqual([{ ...data, name: '新名' }, { ...auth, shareState: 1 }, { ...join, weekPrice: 9 }])
})

it('hands the answers of those who joined to managers, as text, for a while', async () => {
  const { core } = serve()
  const { communityId, ownerId, memberIds } = communities.find(({ name }) => name === '泥巴与釉')!
  const guest = people.find(({ userId }) => ![ownerId, ...memberIds].includes(userId))!.userId
  const form = { realName: '=1+1', phone: '13800000003', formItem: JSON.stringify([{ name: '做过陶吗', value: '<没有>' }]) }
  expect((await as(core, guest).post('/api/community/join', { communityId, form })).msg).toBe('success')

  const ask = (userId: string, role = 'member') => as(core, userId).post('/api/community/member/member-form-export', { communityId, role })
  expect((await ask(guest)).msg).toBe('非管理权限!')
  expect((await ask(ownerId, 'special')).msg).toBe('当前列表暂无表单')
  const { pathname } = new URL((await ask(ownerId)).data)
  const file = await core.http.inject(pathname)
  expect(file.rawPayload.subarray(0, 2).toString()).toBe('PK')
  expect(file.payload).toContain('<c t="inlineStr"><is><t xml:space="preserve">=1+1</t></is></c>')
  expect(file.payload).toContain('&lt;没有&gt;')
  core.setClock(core.now() + 11 * 60_000)
  expect((await core.http.inject(pathname)).statusCode).toBe(404)
})
