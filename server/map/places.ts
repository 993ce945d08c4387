import { table } from '@/runtime/table'

/** The few towns that this server's map knows: enough to locate, search and drag. */

export interface Spot {
  longitude: number
  latitude: number
}

export interface Place extends Spot {
  id: string
  name: string
  province: string
  city: string
  district: string
  street: string
}

const towns = table<string>({
  '北京市/北京市': `
    朝阳区 三里屯路 三里屯太古里 116.4551 39.9365
    朝阳区 酒仙桥路 798艺术区 116.4953 39.9841
    朝阳区 朝阳公园南路 朝阳公园 116.4782 39.9442
    海淀区 香山路 香山公园 116.1880 39.9902
    海淀区 五道口华清嘉园 五道口购物中心 116.3381 39.9928
    东城区 五道营胡同 五道营胡同 116.4143 39.9491
    东城区 鼓楼东大街 鼓楼 116.3960 39.9409
    西城区 什刹海前海西街 什刹海 116.3858 39.9373`,
  '上海市/上海市': `
    黄浦区 南京东路 外滩 121.4905 31.2397
    黄浦区 马当路 新天地 121.4740 31.2193
    徐汇区 武康路 武康大楼 121.4381 31.2053
    徐汇区 龙腾大道 徐汇滨江绿地 121.4628 31.1790
    静安区 巨鹿路 巨鹿路758号 121.4563 31.2228
    静安区 愚园路 静安公园 121.4469 31.2237
    长宁区 番禺路 上生·新所 121.4264 31.2098
    浦东新区 世纪大道 陆家嘴中心绿地 121.5050 31.2380
    杨浦区 大学路 大学路创智天地 121.5134 31.3057`,
  '浙江省/杭州市': `
    西湖区 北山街 断桥残雪 120.1519 30.2590
    西湖区 龙井路 龙井村 120.1160 30.2240
    西湖区 转塘街道 象山艺术公社 120.0745 30.1560
    上城区 河坊街 河坊街 120.1710 30.2400
    拱墅区 桥弄街 拱宸桥 120.1410 30.3180
    余杭区 良渚街道 良渚文化村 120.0220 30.3720`,
  '广东省/深圳市': `
    南山区 海德三道 深圳湾公园 113.9510 22.5160
    南山区 恩平街 华侨城创意园 113.9890 22.5410
    福田区 莲花路 莲花山公园 114.0580 22.5540
    罗湖区 望桐路 梧桐山 114.2000 22.5790
    大鹏新区 较场尾路 较场尾海滩 114.4990 22.5720`,
  '广东省/广州市': `
    越秀区 新河浦路 东山口 113.2980 23.1200
    天河区 珠江东路 花城广场 113.3260 23.1190
    海珠区 新港中路 TIT创意园 113.3190 23.0960
    荔湾区 恩宁路 永庆坊 113.2360 23.1160`,
  '四川省/成都市': `
    锦江区 中纱帽街 太古里 104.0810 30.6530
    青羊区 长顺上街 宽窄巷子 104.0530 30.6690
    武侯区 玉林西路 玉林小酒馆 104.0580 30.6300
    成华区 建设南支路 东郊记忆 104.1230 30.6710`,
  '湖北省/武汉市': `
    武昌区 东湖路 东湖绿道 114.3810 30.5620
    江汉区 黎黄陂路 黎黄陂路街区 114.3010 30.5980
    洪山区 珞喻路 光谷广场 114.3990 30.5060`,
  '江苏省/南京市': `
    玄武区 中山陵路 紫金山 118.8480 32.0640
    秦淮区 中山南路 老门东 118.7870 32.0150
    鼓楼区 上海路 先锋书店 118.7720 32.0530`,
  '陕西省/西安市': `
    碑林区 南大街 永宁门 108.9420 34.2530
    雁塔区 雁塔西路 大雁塔北广场 108.9640 34.2220`,
  '重庆市/重庆市': `
    渝中区 嘉陵江滨江路 洪崖洞 106.5790 29.5620
    南岸区 南滨路 弹子石老街 106.5940 29.5830`,
})

export const places: Place[] = Object.entries(towns).flatMap(([town, lines], townNumber) => {
  const [province, city] = town.split('/')
  return lines.trim().split('\n').map((line, number) => {
    const [district, street, name, longitude, latitude] = line.trim().split(' ')
    const id = `B${String(townNumber * 100 + number).padStart(9, '0')}`
    return { id, name, province, city, district, street, longitude: Number(longitude), latitude: Number(latitude) }
  })
})

export const addressOf = ({ province, city, district, street }: Place) => [province, city, district, street].join('/')

interface Position {
  latitude?: number | null
  longitude?: number | null
}

/** Whole metres between two positions; nothing where one is unknown. */
export const distance = (from: Position, to: Position) => {
  if (from.latitude == null || from.longitude == null || to.latitude == null || to.longitude == null) return undefined
  const radians = Math.PI / 180
  const [a, b] = [from.latitude * radians, to.latitude * radians]
  const haversine =
    Math.sin((b - a) / 2) ** 2 +
    Math.cos(a) * Math.cos(b) * Math.sin(((to.longitude - from.longitude) * radians) / 2) ** 2
  return Math.round(2 * 6_371_000 * Math.asin(Math.sqrt(haversine)))
}

const CELL = 1000

/** Where a person is, as far as anybody else learns of it: the same place for all of about a square kilometre. */
export const roughly = (spot: Position) => {
  const rough = (degrees?: number | null) => (degrees == null ? null : Math.round(degrees * 100) / 100)
  return { latitude: rough(spot.latitude), longitude: rough(spot.longitude) }
}

/** How far away a person is, or what tells where they are. Finer, a few questions from made-up places would find them. */
export const distanceToPerson = (from: Position, person: Position): number | '' => {
  const metres = distance(from, roughly(person))
  return metres === undefined ? '' : Math.max(Math.round(metres / CELL), 1) * CELL
}

export const nearest = (spot: Position) =>
  places
    .map((place) => ({ place, distance: distance(spot, place) ?? 0 }))
    .sort((a, b) => a.distance - b.distance)
