import type { Family } from '../core'
import { refuse } from '../refusal'
import { Sketch } from './draw'
import { face } from './faces'
import { scenes, type Theme } from './scenes'

export type { Theme }

/** The address of a drawn cover: every number is another picture of its theme. */
export const cover = (theme: Theme, number: number, width = 1200, height = 900) => ({
  type: 'image' as const,
  url: `/local/art/${theme}/${number}-${width}x${height}.svg`,
  name: `${theme}-${number}.svg`,
  scaling: `${width},${height}`,
})

const draw = (theme: string, number: number, width: number, height: number) => {
  const sketch = new Sketch(number)
  if (theme === 'avatar') {
    face(sketch, number)
    return sketch.svg(width, height, '0 0 400 400')
  }
  if (!Object.hasOwn(scenes, theme)) return refuse('no such picture')
  scenes[theme as Theme](sketch)
  return sketch.svg(width, height)
}

/** Pictures of the demo world, drawn when they are asked for. */
export const art: Family = ({ http }) => {
  http.get<{ Params: { theme: string; file: string } }>('/local/art/:theme/:file', async ({ params }, reply) => {
    const match = /^(\d{1,6})(?:-(\d{2,4})x(\d{2,4}))?\.svg$/.exec(params.file)
    if (!match) return reply.status(404).send()
    const [usualWidth, usualHeight] = params.theme === 'avatar' ? [400, 400] : [1200, 900]
    const [number, width = usualWidth, height = usualHeight] = match.slice(1).filter(Boolean).map(Number)
    return reply
      .header('cache-control', 'public, max-age=86400')
      .header('access-control-allow-origin', '*')
      .type('image/svg+xml')
      .send(draw(params.theme, number, width, height))
  })
}
