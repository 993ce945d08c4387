import type { TalkInfo } from '@contracts/message'
import type { SiteInfo } from '@contracts/site'
import type { UserHomeInfo } from '@contracts/user'
import { myApi } from '@/api/myApi'
import { overflowText } from '@/common/utils'
import { getConfigParams } from '@/store/state'
import { at, avatar, block, code, drawPoster, line, type Items } from './draw'
import { cardName } from './names'

// A face, a few words, and a large code with the same face in its middle.

interface Content {
  ground: string
  avatar: string
  /** The size of the face and how far down it stands. */
  face: [size: number, top: number]
  words: Items
  link: string
  invitation: string
}

const draw = ({ ground, avatar: face, face: [size, top], words, link, invitation }: Content) =>
  drawPoster(`/static/img/common/${ground}`, 656, 1011, [
    avatar(at(50, top), face, size, 3),
    ...words,
    code(at(50, 301), link, 556, true),
    line(at(328, 882), '扫描二维码图案', { size: 28, color: '#ffffff', isCentred: true }),
    line(at(328, 932), invitation, { size: 28, color: '#ffffff', isCentred: true }, 596),
    avatar(at(328 - size / 2, 579 - size / 2), face, size, 8),
  ])

const title = { size: 32, color: '#ffffff' }
const lead = { size: 26, color: '#E4E4E4', width: 400, lineHeight: 34, lines: 2 }

const follow = (name: string) => `关注"${overflowText(name, 12)}"最新动态`

export const userPoster = async (user: UserHomeInfo) => {
  const [params, home] = await Promise.all([getConfigParams(), myApi.getUserInfo(user.userId)])
  const introduction = home?.textIntroduce ?? ''
  return draw({
    ground: 'user_bg.jpg',
    avatar: user.avatar,
    face: [129, 150],
    words: [
      line(at(202, introduction ? 174 : 200), user.nickname, title, 404),
      block(at(202, 218), overflowText(introduction, 25), lead),
    ],
    link: params['user.homepage.h5.url'] + user.userId,
    invitation: follow(user.nickname),
  })
}

export const sitePoster = async (site: SiteInfo) => {
  const params = await getConfigParams()
  return draw({
    ground: 'share_siteBg.jpg',
    avatar: site.avatar,
    face: [140, 90],
    words: [line(at(212, 144), overflowText(site.name, 12), title, 394)],
    link: params['site.homepage.h5.url'] + site.siteId,
    invitation: follow(site.name),
  })
}

export const talkPoster = async (talk: TalkInfo) => {
  const [params, name] = await Promise.all([getConfigParams(), cardName(talk)])
  return draw({
    ground: 'talkbg.png',
    avatar: talk.avatar,
    face: [129, 150],
    words: [
      line(at(202, 167), overflowText(name || talk.nickname, 12), title, 404),
      block(at(202, 213), overflowText(talk.subject, 20), lead),
    ],
    link: params['talk.group.homepage.h5.url'] + talk.talkId,
    invitation: `进入"${overflowText(talk.nickname, 12)}"聊天室`,
  })
}
