import { beforeEach, expect, test, vi } from 'vitest'
import { findAddress, getCityLocation, getInputtips, getPoiAround, getRegeo } from '@/common/map'
import { serve } from '../testing'

beforeEach(() => {
  const { core } = serve('empty')
  vi.stubGlobal('fetch', async (url: string) => {
    const { body, statusCode: status } = await core.http.inject(url)
    return new Response(body, { status })
  })
})

test('the address of a position; a city that is a province has its name', async () => {
  expect(await getRegeo('121.4741,31.2194')).toEqual({
    name: '新天地', province: '上海市', city: '上海市', district: '黄浦区', street: '马当路',
  })
  expect(await findAddress(120.152, 30.259)).toEqual({
    province: '浙江省', city: '杭州市', district: '西湖区', street: '北山街',
  })
})

test('places around a position, the nearest first, and by their names', async () => {
  const [first, ...others] = await getPoiAround('121.4741,31.2194', '生活服务', 30_000)
  expect(first).toEqual({
    id: expect.any(String), name: '新天地', district: '上海市/上海市/黄浦区', address: '马当路', location: '121.474,31.2193',
  })
  expect(new Set(others.map(({ district }) => district)).size).toBeGreaterThan(3)
  expect(await getPoiAround('0,0', '生活服务', 30_000)).toEqual([])
  expect(await getInputtips('河坊', '风景名胜', '')).toEqual([
    { id: expect.any(String), name: '河坊街', district: '浙江省杭州市上城区', address: '河坊街', location: '120.171,30.24' },
  ])
  expect(await getCityLocation('浙江省/杭州市/上城区/河坊街')).toMatchObject({ geocodes: [{ location: '120.171,30.24' }] })
})

test('what the service refuses fails, and an unknown address stays unknown', async () => {
  await expect(getRegeo('nowhere')).rejects.toThrow('INVALID_PARAMS')
  expect(await findAddress(NaN, NaN)).toBeUndefined()
})

test('what the service leaves empty is an empty text', async () => {
  const regeocode = {
    formatted_address: '湖北省仙桃市',
    addressComponent: { province: '湖北省', city: [], district: '仙桃市', streetNumber: { street: [] } },
    pois: [],
  }
  const tips = [{ id: [], name: '咖啡', district: [], address: [], location: [] }]
  vi.stubGlobal('fetch', async () => Response.json({ status: '1', info: 'OK', infocode: '10000', regeocode, tips }))
  expect(await getRegeo('113.4,30.3')).toEqual({
    name: '湖北省仙桃市', province: '湖北省', city: '仙桃市', district: '仙桃市', street: '',
  })
  expect(await getInputtips('咖啡', '', '')).toEqual([{ id: '咖啡', name: '咖啡', district: '', address: '', location: '' }])
})
