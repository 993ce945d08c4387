import type { Resource } from '@contracts/common'
import type { StoryInfo } from '@contracts/party'
import { ratioOf } from '@/components/media/sizes'

export interface Story extends StoryInfo {
  /** Each upload has an address of its own. */
  id: string
  /** What its tile shows, and for a video what it plays. */
  image?: Resource
  video?: Resource
}

export const readStory = (row: StoryInfo): Story => ({
  ...row,
  id: row.resourceList[0]?.url ?? '',
  image: row.resourceList.findLast(({ type }) => type === 'image'),
  video: row.resourceList.findLast(({ type }) => type !== 'image'),
})

/** A tile's height for its width; a square where the picture's size isn't known. */
export const shapeOf = ({ image }: Story) => ratioOf(image) || 1

/** Deals tiles out to two columns, each to the shorter one; their places in the list go with them. */
export const columnsOf = (stories: Story[]) => {
  const columns = [0, 1].map(() => ({ height: 0, tiles: [] as { story: Story; place: number }[] }))
  stories.forEach((story, place) => {
    const [left, right] = columns as [(typeof columns)[0], (typeof columns)[0]]
    const shorter = right.height < left.height ? right : left
    shorter.tiles.push({ story, place })
    shorter.height += shapeOf(story)
  })
  return columns.map(({ tiles }) => tiles)
}
