import type { Family } from '../core'
import { refuse } from '../refusal'
import { toBitmap } from './bitmap'
import { Sketch } from './draw'
import { face } from './faces'
import { scenes, type Theme } from './scenes'

export type { Theme }

/** The address of a drawn cover: every number is another picture of its theme. */
export const cover = (theme: Theme, number: number, width = 1200, height = 900) => ({
  type: 'image' as const,
  url: `/local/art/${theme}/${number}-${width}x${height}.jpg`,
  name: `${theme}-${number}.jpg`,
  scaling: `${width},${height}`,
})

/** What a link leads to; the first stands for any link. */
export const icons = {
  链接: 'M-18 18L18 -18M-4 -24L12 -40A20 20 0 0 1 40 -12L24 4M4 24L-12 40A20 20 0 0 1 -40 12L-24 -4',
  视频: 'M-18 -30L32 0L-18 30Z',
  音乐: 'M-16 30V-30L28 -38V22M-16 30A12 12 0 1 1 -17 28M28 22A12 12 0 1 1 27 20',
  商店: 'M-34 -12H34L28 38H-28ZM-16 -12C-16 -46 16 -46 16 -12',
  文章: 'M-28 -38H28V38H-28ZM-12 -16H12M-12 2H12M-12 20H4',
  地图: 'M0 40C-20 14 -30 2 -30 -12A30 30 0 0 1 30 -12C30 2 20 14 0 40ZM0 -22A10 10 0 1 1 -1 -22',
  相册: 'M-38 -28H38V30H-38ZM-38 18L-12 -6L8 14L20 4L38 20',
}
const iconGrounds = ['#5b6b82', '#ef6f5e', '#8a6fc2', '#f0a23c', '#3f9f8f', '#4a78c2', '#e07f9d']

export const iconUrl = (name: keyof typeof icons) => `/local/art/icon/${Object.keys(icons).indexOf(name)}.svg`

const draw = (theme: string, number: number, width: number, height: number) => {
  const sketch = new Sketch(number)
  if (theme === 'avatar') {
    face(sketch, number)
    return sketch.svg(width, height, '0 0 400 400')
  }
  if (theme === 'icon') {
    const glyph = Object.values(icons)[number] ?? refuse('no such picture')
    sketch.box(-100, -100, 200, 200, iconGrounds[number], 44).line(glyph, '#ffffff', 11)
    return sketch.svg(width, height, '-100 -100 200 200')
  }
  if (!Object.hasOwn(scenes, theme)) return refuse('no such picture')
  scenes[theme as Theme](sketch)
  return sketch.svg(width, height)
}

/** The width of a phone's screen: no page shows a picture larger. */
const WIDEST = 750

/** How many stay drawn: the demo world shows fewer, but anybody can ask for a million. */
const KEPT = 1000

/** Pictures of the demo world, drawn when they are asked for. */
export const art: Family = ({ http }) => {
  const bitmaps = new Map<string, ReturnType<typeof toBitmap>>()

  http.get<{ Params: { theme: string; file: string } }>('/local/art/:theme/:file', async ({ params }, reply) => {
    const match = /^(\d{1,6})(?:-(\d{2,4})x(\d{2,4}))?\.(svg|jpg)$/.exec(params.file)
    if (!match) return reply.status(404).send()
    const [usualWidth, usualHeight] = params.theme === 'avatar' || params.theme === 'icon' ? [240, 240] : [1200, 900]
    const [number, width = usualWidth, height = usualHeight] = match.slice(1, 4).filter(Boolean).map(Number)
    const scale = Math.min(1, WIDEST / width)
    const svg = draw(params.theme, number, width * scale, height * scale)
    const name = `${params.theme}/${params.file}`
    if (match[4] === 'jpg' && !bitmaps.has(name)) bitmaps.set(name, toBitmap(svg))
    const bitmap = await bitmaps.get(name)
    if (bitmaps.size > KEPT) bitmaps.delete(bitmaps.keys().next().value!)
    return reply
      .header('cache-control', 'public, max-age=86400')
      .header('access-control-allow-origin', '*')
      .type(bitmap ? 'image/jpeg' : 'image/svg+xml')
      .send(bitmap ?? svg)
  })
}
