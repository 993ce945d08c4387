import { expect, it } from 'vitest'
import { reminderTarget } from './targets'

const row = { targetId: '123', senderId: '1', nickname: '', content: '', createTime: 0, targetCover: '', talkId: '77' }
const extra = '{"partyId":1765432109876543211,"dynamicId":1765432109876543213,"communityId":5,"siteId":6}'

it.each([
  ['party collect', '/pages/party/index', 'partyId=1765432109876543211'],
  ['party question', '/pages/party/partyQuestionDetail/index', 'partyId=1765432109876543211&is_main=0'],
  ['party enroll-apply', '/pages/message/examine/index', ''],
  ['party enroll-check-ok', '/pages/party/index', 'partyId=123'],
  ['dynamic-comment like', '/pages/dynamic/index', 'dynamicId=1765432109876543213'],
  ['schedule minute5', '/pages/party/index', 'sessionId=123'],
  ['schedule day1', '/pages/user/schedule/plan/index', ''],
  ['party-session member-quit-apply', '/pages/message/examine/index', ''],
  ['party-session member-remove', '/pages/party/index', 'partyId=1765432109876543211'],
  ['talk-group enroll-check-ok', '/pages/message/group/index', 'groupId=77'],
  ['talk-group member-remove', '/pages/message/group/setting/index', 'talkId=77'],
  ['talk-group question', '/pages/partyWish/question/index', 'groupId=77'],
  ['community enroll-apply', '/pages/community/audit/index', 'communityId=5'],
  ['site match-join', '/pages/community/audit/index', 'communityId=5'],
  ['site notice', '/pages/site/index', 'siteId=6'],
])('%s opens %s', (kind, route, query) => {
  const [targetType = '', action = ''] = kind.split(' ')
  expect(reminderTarget({ ...row, targetType, action, extra })).toMatchObject({ route, query })
})

it('tells a host from others who read a question, opens nothing for other kinds, and needs no more ids than the page', () => {
  const open = (targetType: string, action: string, given = {}) => reminderTarget({ ...row, targetType, action, extra, ...given })
  expect(open('party', 'question', { content: '向您提问' })?.query).toContain('is_main=1')
  expect([open('party', 'homepage'), open('talk-group', 'like'), open('party', 'collect', { extra: '' })]).toEqual([undefined, undefined, undefined])
  expect(open('party', 'cancel', { extra: '' })?.query).toBe('partyId=123')
})
