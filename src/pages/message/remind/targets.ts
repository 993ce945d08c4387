import type { RemindInfo } from '@contracts/message'
import { findTarget, type Target, type Targets } from '@/common/push'

const by = (route: string, name: string, source = name): Target => ({ route, ids: { [name]: source } })

const party = by('/pages/party/index', 'partyId')
const targetParty = by('/pages/party/index', 'partyId', 'targetId')
const dynamic = by('/pages/dynamic/index', 'dynamicId')
const examine: Target = { route: '/pages/message/examine/index' }
const audit = by('/pages/community/audit/index', 'communityId')

const any = undefined

/** What a tapped reminder opens. A push of the same kind can lead elsewhere. */
const targets: Targets = [
  ['party', ['collect', 'forward'], party],
  ['party', ['question', 'reply'], {
    route: '/pages/party/partyQuestionDetail/index', ids: { partyId: 'partyId', is_main: 'isHost' },
  }],
  ['party', ['comment'], targetParty],
  ['party', ['enroll-apply', 'quit-apply'], examine],
  ['party', ['enroll-check-ok', 'enroll-check-reject', 'enroll-remove', 'enroll-cancel'], targetParty],
  ['party', ['quit-check-ok', 'quit-check-reject', 'progress', 'complete', 'cancel'], targetParty],
  ['dynamic', any, dynamic],
  ['dynamic-comment', any, dynamic],
  ['schedule', ['minute5', 'hour1'], by('/pages/party/index', 'sessionId', 'targetId')],
  ['schedule', ['month-end', 'week-end', 'day1'], { route: '/pages/user/schedule/plan/index' }],
  ['user', ['follow'], { route: '/pages/user/followFansList/index', query: 'type=fans' }],
  ['user', ['comment'], targetParty],
  ['party-session', ['enroll-apply', 'member-quit-apply'], examine],
  ['party-session', any, party],
  ['talk-group', ['enroll-apply'], examine],
  ['talk-group', ['enroll-check-ok'], by('/pages/message/group/index', 'groupId', 'talkId')],
  ['talk-group', ['enroll-check-reject', 'member-remove', 'member-quit'], by('/pages/message/group/setting/index', 'talkId')],
  ['talk-group', ['question', 'reply'], by('/pages/partyWish/question/index', 'groupId', 'talkId')],
  ['community', ['enroll-apply'], audit],
  ['community', any, by('/pages/community/index', 'communityId')],
  ['site', ['match-join', 'invite-join'], audit],
  ['site', ['enroll-apply'], by('/pages/site/setting/join/index', 'siteId')],
  ['site', any, by('/pages/site/index', 'siteId')],
]

export const reminderTarget = (row: RemindInfo) =>
  // Only the host is asked in these words.
  findTarget(targets, { ...row, isHost: row.content === '向您提问' ? 1 : 0 } as typeof row)
