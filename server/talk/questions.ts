/*
 * Lets people ask about a wish and its owner answer, each question once. A question is stored
 * unanswered and the owner is told; the reply fills in the same row and tells the asker. The
 * handlers rely on refuse and missing to throw, as nothing else stops them from going on to the
 * write.
 */
import { messageApi } from '@/api/messageApi'
import { longest } from '@contracts/lengths'
import type { QuestionInfo } from '@contracts/party'
import type { Family } from '../core'
import { notify } from '../message/notice'
import { missing, refuse } from '../refusal'
import { hasBlocked } from '../user/blocks'
import { brief, findUser } from '../user/user'
import { needed, paged, text } from '../values'
import { seedQuestions } from './seed'
import { findTalk, openTalk } from './talk'

/**
 * While replyState is 0, replyContent is empty; the reply sets both in one update.
 */
interface Question {
  id: string
  talkId: string
  userId: string
  content: string
  createTime: number
  replyState: number
  replyContent: string
}

/** What people ask about a wish, and its owner's one answer each. */
export const talkQuestions: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists talkQuestion (
      id text primary key, talkId text, userId text, content text, createTime integer, replyState integer, replyContent text
    );
    create index if not exists talkQuestionOf on talkQuestion (talkId);
  `)

  core.seed(() => seedQuestions(core))

  // Leaves out talkId and adds who asked, with blanks if that user is not found. The question is
  // spread last, so its own fields win over the user's.
  const shown = ({ talkId: _, ...question }: Question): QuestionInfo => {
    const user = findUser(db, question.userId)
    return { ...(user ? brief(user, now()) : { nickname: '', avatar: '', sex: '' }), ...question }
  }
  // A text of exactly the longest length still passes.
  const sentence = (given: unknown, complaint: string) => {
    const content = needed(given, complaint)
    return content.length > longest.question ? refuse(`输入内容不可超过${longest.question}个字符`) : content
  }
  const tell = (userId: string, senderId: string, talkId: string, action: string, content: string) =>
    notify(core, { userId, senderId, targetType: 'talk-group', action, targetId: talkId, content, extra: { talkId } })

  api.on(messageApi.getTalkQuestionList, ({ userId, body }) => {
    const { talkId } = openTalk(db, userId, text(body.talkId))
    return paged(body, db.all<Question>('select * from talkQuestion where talkId = ? order by id desc', talkId), shown)
  })

  api.on(messageApi.setTalkQuestionCreate, ({ userId, body }) => {
    const { talkId, userId: owner } = openTalk(db, userId, text(body.talkId))
    // Asks whether the owner has blocked the asker, not the other way round.
    if (hasBlocked(db, owner, userId)) refuse('对方已将你加入黑名单，无法提问')
    const content = sentence(body.content, '请描述您要提问的内容')
    db.insert('talkQuestion', { id: core.id(), talkId, userId, content, createTime: now(), replyState: 0, replyContent: '' })
    tell(owner, userId, talkId, 'question', '向您提问')
  })

  api.on(messageApi.setTalkReplyContent, ({ userId, body }) => {
    const id = text(body.id)
    const { talkId, userId: asker, replyState } = db.one<Question>('select * from talkQuestion where id = ?', id) ?? missing('问题')
    // Only the wish's owner passes; even the asker is refused.
    if (findTalk(db, talkId).userId !== userId) refuse('仅群主可回答', { code: 403 })
    if (replyState) refuse('该问题已回答')
    // The text is checked while the arguments are made, before the update runs, so a refused reply
    // leaves the question open.
    db.run('update talkQuestion set replyState = 1, replyContent = ? where id = ?', sentence(body.content, '请描述您要回复的内容'), id)
    tell(asker, userId, talkId, 'reply', '回答了您的提问')
  })
}
