import { partyDetailApi } from '@/api/partyDetailApi'
import { longest } from '@contracts/lengths'
import type { QuestionInfo } from '@contracts/party'
import type { Family } from '../core'
import { notify } from '../message/notice'
import { missing, refuse } from '../refusal'
import { hasBlocked } from '../user/blocks'
import { findUser } from '../user/user'
import { paged, text } from '../values'
import { aboutParty, findParty, visitParty } from './party'

type Question = Pick<QuestionInfo, 'id' | 'userId' | 'content' | 'createTime' | 'replyState' | 'replyContent'>

const sentence = (given: unknown) => {
  const content = text(given)
  if (content.length < 5) refuse('好问题不能少于五个字哦')
  if (content.length > longest.question) refuse(`内容不能超过${longest.question}个字`)
  return content
}

export const questions: Family = (core) => {
  const { api, db, now } = core
  db.schema(`create table if not exists question (
    id text primary key, partyId text, userId text, content text, createTime integer, replyState integer, replyContent text
  )`)

  const shown = ({ id, userId, content, createTime, replyState, replyContent }: Question): QuestionInfo => {
    const user = findUser(db, userId)
    return {
      id, userId, content, createTime, replyState, replyContent,
      nickname: user?.nickname ?? '', avatar: user?.avatar ?? '', sex: user?.sex ?? '',
    }
  }

  api.on(partyDetailApi.getQuestionList, { open: true }, ({ userId, body }) => {
    const { partyId } = visitParty(db, userId, text(body.partyId))
    return paged(body, db.all<Question>('select * from question where partyId = ? order by id desc', partyId), shown)
  })

  api.on(partyDetailApi.setQuestionCreate, ({ userId, body }) => {
    const party = visitParty(db, userId, text(body.partyId))
    const { partyId, userId: host } = party
    if (hasBlocked(db, host, userId)) refuse('对方已将你加入黑名单，无法提问')
    const content = sentence(body.content)
    const question = { id: core.id(), userId, content, createTime: now(), replyState: 0, replyContent: '' }
    db.insert('question', { ...question, partyId })
    // Pages know by these very words that the host is asked.
    notify(core, { ...aboutParty(party), userId: host, senderId: userId, targetType: 'party', action: 'question', content: '向您提问' })
    return shown(question)
  })

  api.on(partyDetailApi.setQuestionReply, ({ userId, body }) => {
    const id = text(body.id)
    const question = db.one<Question & { partyId: string }>('select * from question where id = ?', id) ?? missing('问题')
    const party = findParty(db, question.partyId)
    if (party.userId !== userId) refuse('只有局主可以回答', { code: 403 })
    if (question.replyState) refuse('该问题已回答')
    const replyContent = sentence(body.content)
    db.run('update question set replyState = 1, replyContent = ? where id = ?', replyContent, id)
    notify(core, {
      ...aboutParty(party), userId: question.userId, senderId: userId, targetType: 'party', action: 'reply', content: '回答了您的提问',
    })
    return shown({ ...question, replyState: 1, replyContent })
  })
}
