/*
 * Holds the fixed catalogue of party categories and makes their icons and galleries from the theme
 * each one has. `listed` is the single source: names, ids and pictures are all derived from it,
 * and nothing is stored. An id that isn't known falls back on the first category when its theme is
 * sought, but yields an empty name.
 */
import { publishApi } from '@/api/publishApi'
import { table } from '@/runtime/table'
import { cover, type Theme } from '../art'
import type { Family } from '../core'

/** What a party can be about, and what its pictures show. Ids follow the position, so that new ones belong at the end. */
const themes = table<Theme>({
  徒步: 'hiking', 美食: 'food', 桌游: 'boardgame', 露营: 'camping', 音乐现场: 'music', 咖啡: 'coffee', 跑步: 'running',
  骑行: 'cycling', 看展: 'exhibition', 电影: 'film', 读书: 'reading', 攀岩: 'climbing', 瑜伽: 'yoga', 飞盘: 'frisbee',
  剧本杀: 'theatre', 戏剧: 'theatre', 'City Walk': 'city', 摄影: 'city', 陶艺: 'pottery', 手作: 'flowers', 花艺: 'flowers',
  茶会: 'coffee', 观星: 'stargazing', 语言交换: 'reading', 公益: 'sea', 心理: 'landscape', 新朋友: 'landscape',
})

/**
 * 徒步 gets '1', 美食 '2'. The order is that of the object's keys, which holds only while no name
 * looks like a whole number, as such keys move to the front.
 */
const listed = Object.entries(themes).map(([name, theme], index) => ({ id: String(index + 1), name, theme }))

export const categoryName = (id: string) => listed.find((category) => category.id === id)?.name ?? ''
export const categoryId = (name: string) => listed.find((category) => category.name === name)?.id ?? ''

/** The platform's pictures of a category. */
export const gallery = (id: string) => {
  const { theme } = listed.find((category) => category.id === id) ?? listed[0]!
  // Each category has ten numbers to itself and uses nine: id '3' takes 530 to 538, id '4' starts
  // at 540. More than ten pictures would run into the next category's.
  return Array.from({ length: 9 }, (_, index) => ({ id: `${id}${index}`, url: cover(theme, 500 + Number(id) * 10 + index).url }))
}

export const categories: Family = ({ api }) => {
  api.on(publishApi.getCategoryList, { open: true }, () => listed.map(({ id, name, theme }, index) => {
    const icon = cover(theme, 300 + index, 240, 240).url
    return { id, name, icon, selectIcon: icon }
  }))

  api.on(publishApi.getCategoryGalleryList, { open: true }, ({ params }) => {
    const own = listed.find(({ id }) => id === params.id) ?? listed[0]!
    // The first category with this theme, 心理, lends its gallery as general scenery.
    const scenery = listed.find(({ theme }) => theme === 'landscape')!
    const groups = [{ name: own.name, children: gallery(own.id) }]
    // Where the category shows landscapes itself, a second group of them would add little, so it
    // gets only its own.
    return own.theme === scenery.theme ? groups : [...groups, { name: '风景', children: gallery(scenery.id) }]
  })

  api.on(publishApi.getCategoryGalleryRandom, { open: true }, ({ params }) => {
    const pictures = gallery(params.id)
    const first = Math.floor(Math.random() * pictures.length)
    // Steps of two around the nine pictures: starting at 8 gives 8, 1 and 3. The three are always
    // different, as offsets 0, 2 and 4 can't meet modulo 9.
    return [0, 1, 2].map((step) => pictures[(first + step * 2) % pictures.length])
  })
}
