import { expect, it } from 'vitest'
import { tipRows } from './places'

it.each([
  ['浙江省杭州市上城区', '浙江省/杭州市/上城区/'],
  ['北京市朝阳区', '北京市/北京市/朝阳区/'],
  ['湖北省仙桃市', '湖北省/仙桃市/仙桃市/'],
  ['', '/'],
])('a place found by its name in "%s" lies in "%s"', (district, expected) => {
  expect(tipRows([{ id: '1', name: '咖啡', district, address: '', location: '' }])).toMatchObject([{ district: expected }])
})
