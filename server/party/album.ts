import { partyDetailApi } from '@/api/partyDetailApi'
import type { Resource } from '@contracts/common'
import type { StoryType } from '@contracts/party'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'
import { pictureOrVideo } from '../resources'
import { list, paged, text } from '../values'
import { findParty, standing, visitParty } from './party'

interface Story {
  id: string
  userId: string
  type: StoryType
  resourceList: string
}

export const addStory = ({ db, id, now }: Core, partyId: string, userId: string, type: string, resources: Resource[]) =>
  db.insert('story', { id: id(), partyId, userId, type, resourceList: JSON.stringify(resources), createTime: now() })

/** As many as the app takes at once: photos, or a film and its poster. */
const MOST = 5

export const album: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists story (
      id text primary key, partyId text, userId text, type text, resourceList text, createTime integer
    );
    create index if not exists storyOf on story (partyId, type);
  `)

  /** Whoever still waits for the host's word is no member yet. */
  const isMember = (userId: string, partyId: string) =>
    findParty(db, partyId).userId === userId ||
    !!db.one('select 1 from signUp where userId = ? and partyId = ? and state = ?', userId, partyId, standing.JOINED)
  api.on(partyDetailApi.checkMember, ({ userId, params }) => (isMember(userId, params.id) ? '1' : '0'))

  api.on(partyDetailApi.getStoryList, { open: true }, ({ userId: viewer, body }) => {
    const { partyId } = visitParty(db, viewer, text(body.partyId))
    const stories = db.all<Story>('select * from story where partyId = ? and type = ? order by id desc', partyId, text(body.type) || 'image')
    return paged(body, stories, ({ resourceList }) => ({ resourceList: JSON.parse(resourceList) }))
  })

  /** Each photo is a row of its own; a video comes with its poster. */
  api.on(partyDetailApi.setStoryCreate, ({ userId, body }) => {
    const partyId = text(body.partyId)
    if (!isMember(userId, partyId)) refuse('只有局成员可以发布')
    const resources = list(body.resourceList).map(pictureOrVideo)
    if (!resources.length) refuse('请选择照片或视频')
    if (resources.length > MOST) refuse(`一次最多上传${MOST}张`)
    if (body.type === 'video') addStory(core, partyId, userId, 'video', resources)
    else for (const photo of resources) addStory(core, partyId, userId, 'image', [photo])
  })
}
