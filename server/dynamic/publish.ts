/*
 * Takes the requests that create, delete, like, complain about or forward a post. Creating first
 * lets the community's rights settle who may see the post, then has contentOf check the body and
 * keep the fields of its type, and then writes it with addDynamic. The other handlers look the
 * post up with findDynamic for the asking user before they change anything. The author is reminded
 * last, after the change itself.
 */
import { dynamicApi } from '@/api/dynamicApi'
import { forwardApi } from '@/api/forwardApi'
import { publishApi } from '@/api/publishApi'
import type { DynamicPrivacy, DynamicType } from '@contracts/dynamic'
import { longest } from '@contracts/lengths'
import { rightsIn } from '../community/rights'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { picture, resource } from '../resources'
import { complain } from '../user/blocks'
import { isTakenUp } from '../user/collected'
import { coordinate, list, needed, record, text, whole } from '../values'
import { wordsOf } from '../words'
import { addDynamic, countForward, findDynamic, remindAuthor, seeDynamic } from './dynamic'
import { checkTarget } from './target'
import { removeComment, toggleLike } from './thread'

/** Cards read a link's text as JSON; what isn't is refused here. */
const linkOf = (given: unknown) => {
  // Building a new object from three named fields drops any other key that was sent, so the stored
  // text has one known shape.
  const { linkTitle, icon, link } = record(readJson(text(given, 5000)))
  return JSON.stringify({
    linkTitle: text(linkTitle, longest.linkTitle), icon: text(icon, 1000), link: needed(link, '请填写链接', longest.link),
  })
}

const readJson = (given: string): unknown => {
  try {
    // Malformed text makes JSON.parse throw; the caller gets undefined instead and goes on to its
    // own check of the link.
    return JSON.parse(given)
  } catch {
    return undefined
  }
}

const privacies: DynamicPrivacy[] = ['all', 'community-can', 'fans-can', 'fans-follow', 'only-me']

/** Writing, deleting and judging posts. */
export const publish: Family = (core) => {
  const { api, db } = core

  // The result is spread into addDynamic, and a targetId is present in it just for forwards, which
  // the create handler tests.
  const contentOf = (userId: string, communityId: string, body: Record<string, unknown>) => {
    const files = list(body.resourceList)
    if (text(body.categoryName) === 'article' && text(body.type) !== 'forward') {
      const contentHtml = text(body.contentHtml, longest.richText)
      if (!files.length) refuse('请选择封面')
      const title = needed(body.title, '请填写标题', longest.title)
      // An article without words still passes if it shows something: a lone img or video tag is
      // enough.
      if (!wordsOf(contentHtml) && !/<(img|video)\b/i.test(contentHtml)) refuse('请编辑内容')
      return { categoryName: 'article' as const, type: 'text' as const, title, contentHtml, resourceList: [picture(files[0])] }
    }
    const content = text(body.content, longest.post)
    const type = text(body.type) as DynamicType
    switch (type) {
      case 'text':
        return content ? { type, content } : refuse('请输入内容或者关联内容')
      case 'image':
        if (!files.length) refuse('请输入内容或者关联内容')
        if (files.length > 9) refuse('最多上9张图片')
        return { type, content, resourceList: files.map(picture) }
      case 'video':
        // Exactly two files, in this order: the still picture, then the film.
        if (files.length !== 2) refuse('请选择视频')
        return { type, content, resourceList: [resource(files[0], 'image'), resource(files[1], 'video')] }
      case 'link':
        return { type, content, targetExtra: linkOf(body.targetExtra) }
      case 'forward':
        // checkTarget both refuses what may not be passed on and returns the targetType and
        // targetId to store.
        return { type, content, ...checkTarget(core, userId, text(body.targetType), text(body.targetId), communityId) }
      default:
        return refuse('无法发布该类型的动态')
    }
  }

  /** What others say and like belongs to what they have read, and where. */
  const refuseAnswered = (dynamicId: string, userId: string) => {
    // The author's own comment counts as an answer, but the author's own like doesn't.
    const isAnswered = db.one('select 1 from comment where dynamicId = ?', dynamicId) ??
      db.one('select 1 from dynamicLike where targetId = ? and userId <> ?', dynamicId, userId)
    if (isAnswered || isTakenUp(db, userId, dynamicId)) refuse('动态已发布且有人互动,无法再修改')
  }

  const exists = (dynamicId: string) => db.one('select 1 from dynamic where dynamicId = ?', dynamicId)

  api.on(publishApi.setDynamicCreate, { stands: exists }, ({ userId, body, newId, isAgain }) => {
    const communityId = text(body.communityId)
    let privacy = privacies.find((known) => known === body.privacy) ?? 'all'
    // Whatever whole returns other than 0 is stored as 1.
    let publicShowState = Number(whole(body.publicShowState, 1) !== 0)
    if (communityId) {
      const { isMember, isLapsed, isNew, mayPublish, mayOpen, role, community } = rightsIn(core, communityId, userId)
      if (!isMember) refuse('您还没有加入该社群')
      if (isLapsed) refuse('请先续费')
      if (!mayPublish) refuse('管理员暂未开放发布权限')
      if (isNew) refuse('需加入24小时后可在该社群发布')
      // Where shareState is off, a plain member's choice is overruled; other roles keep theirs.
      if (!community.shareState && role === 'member') publicShowState = 0
      // Without mayOpen, 'all' or 'fans-can' becomes 'community-can', while 'only-me' stays.
      if (!mayOpen && privacy !== 'only-me') privacy = 'community-can'
    } else {
      if (privacy === 'community-can') refuse('请先选择社群')
      // Outside a community a sent 0 is ignored.
      publicShowState = 1
    }
    const address = text(body.address, 300)
    const content = contentOf(userId, communityId, body)
    const dynamicId = newId()
    // Checked before addDynamic, so a refusal leaves the earlier content as it was.
    if (isAgain) refuseAnswered(dynamicId, userId)
    addDynamic(core, {
      dynamicId, userId, communityId, privacy, publicShowState, address, ...content,
      latitude: address ? coordinate(body.latitude) : null,
      longitude: address ? coordinate(body.longitude) : null,
    })
    // targetType isn't consulted: the lookup decides whether the target is a post with an author
    // to remind.
    const forwarded = 'targetId' in content && seeDynamic(db, userId, content.targetId)
    if (forwarded) remindAuthor(core, userId, forwarded, 'forward')
  })

  api.on(dynamicApi.delDynamic, ({ userId, body }) => {
    // Deleting a post that is already gone ends quietly, so a repeated request is no error.
    if (!exists(text(body.id))) return
    const { dynamicId, userId: author } = findDynamic(db, userId, text(body.id))
    if (author !== userId) refuse('只能删除自己的动态')
    const comments = db.all<{ commentId: string }>('select commentId from comment where dynamicId = ?', dynamicId)
    // Comments go one by one through removeComment, from a list read before the first is removed.
    for (const { commentId } of comments) removeComment(core, commentId)
    db.run('delete from dynamicLike where targetId = ?', dynamicId)
    db.run("delete from collect where sourceType = 'dynamic' and sourceId = ?", dynamicId)
    db.run('delete from dynamic where dynamicId = ?', dynamicId)
  })

  api.on(dynamicApi.setLike, ({ userId, body }) => {
    const dynamic = findDynamic(db, userId, text(body.id))
    // The like is a toggle, and its result decides whether the author hears of it.
    if (toggleLike(core, userId, dynamic.dynamicId)) remindAuthor(core, userId, dynamic, 'like')
  })

  api.on(dynamicApi.setComplain, ({ userId, body }) => {
    complain(core, userId, findDynamic(db, userId, text(body.id)).dynamicId)
  })

  api.on(forwardApi.setDynamicForward, ({ userId, body }) => {
    const dynamic = findDynamic(db, userId, text(body.id))
    // Writes no post: it counts the forward and reminds the author.
    countForward(db, dynamic.dynamicId)
    remindAuthor(core, userId, dynamic, 'forward')
  })
}
