/*
 * Checks how a story's uploads are read and how its tiles are dealt to two columns.
 */
import { expect, test } from 'vitest'
import type { Resource } from '@contracts/common'
import { columnsOf, readStory } from './story'

const row = (...resourceList: Partial<Resource>[]) => readStory({ resourceList: resourceList as Resource[] })

test('a film has a poster and what it plays', () => {
  const film = row({ type: 'image', url: 'poster' }, { type: 'video', url: 'film' })
  expect([film.image?.url, film.video?.url]).toEqual(['poster', 'film'])
})

test('each tile goes to the shorter column and keeps its place in the list', () => {
  // Heights per width are 2, 1, 0.5 and, for want of a size, 1. The right column stays below 2, at
  // 0, 1 and 1.5, so it takes the rest.
  const heights = ['100,200', '100,100', '100,50', 'unknown']
  const stories = heights.map((scaling) => row({ type: 'image', scaling }))
  expect(columnsOf(stories).map((tiles) => tiles.map(({ place }) => place))).toEqual([[0], [1, 2, 3]])
})
