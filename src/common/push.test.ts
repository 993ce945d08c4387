/*
 * Checks which page and query a push notice leads to, and that receiving one goes there. The two
 * tables run pushTarget alone, which computes a target without navigating; the last test sends raw
 * payload strings through uniPushReceive and looks at the mocked navigation. The long ids have 19
 * digits, more than a JavaScript number holds exactly, so a rounded id would show up in the query.
 */
import { describe, expect, it, vi } from 'vitest'
import { pushTarget, uniPushReceive } from './push'

/**
 * vi.mock is moved above the imports, so what its factory uses must be hoisted too.
 */
const go = vi.hoisted(() => ({ navigateTo: vi.fn(), switchTab: vi.fn() }))
vi.mock('./navigation', () => ({ go }))
vi.mock('@/runtime', () => ({ showToast: vi.fn(), navigateTo: vi.fn() }))
vi.mock('@/platform/push', () => ({ onPush: vi.fn() }))

const ids = ['partyId', 'sessionId', 'dynamicId', 'userId', 'talkId', 'communityId', 'siteId']
/**
 * The ids stand in the JSON as bare numbers, partyId as 1765432109876543210 and siteId as
 * 1765432109876543216; a plain JSON.parse would round them.
 */
const extra = `{${ids.map((name, index) => `"${name}":176543210987654321${index}`).join()}}`
const id = (name: string) => `176543210987654321${ids.indexOf(name)}`

describe('push notices', () => {
  it.each([
    ['party homepage', '/pages/party/index', `partyId=${id('partyId')}`],
    ['party collect', '/pages/message/remind/index', ''],
    ['party question', '/pages/party/partyQuestionDetail/index', 'partyId=123'],
    ['party enroll-apply', '/pages/message/examine/index', ''],
    ['party quit-check-reject', '/pages/party/index', `partyId=${id('partyId')}`],
    ['dynamic homepage', '/pages/dynamic/index', `dynamicId=${id('dynamicId')}`],
    ['dynamic like', '/pages/message/remind/index', ''],
    ['schedule hour1', '/pages/party/index', 'sessionId=123'],
    ['user follow', '/pages/user/followFansList/index', 'type=fans'],
    ['party-session member-remove', '/pages/party/index', `sessionId=${id('sessionId')}&partyId=${id('partyId')}`],
    ['talk-group enroll-check-ok', '/pages/message/group/index', `groupId=${id('talkId')}`],
    ['community cancel', '/pages/message/remind/index', ''],
    ['community homepage', '/pages/community/index', `communityId=${id('communityId')}`],
    ['site match-join', '/pages/community/audit/index', `communityId=${id('communityId')}`],
  ])('%s opens %s', (kind, route, query) => {
    const [targetType, action] = kind.split(' ')
    // A query with 123 comes from the notice's own targetId, the long ids from extra.
    expect(pushTarget({ targetType, action, targetId: '123', extra })).toEqual({ route, query, isTab: false })
  })

  it.each([
    ['an unknown kind', { targetType: 'article', action: 'homepage', extra }],
    ['an unknown action', { targetType: 'party', action: 'constructor', extra }],
    ['a missing id', { targetType: 'party', action: 'homepage', extra: '' }],
    ['unreadable ids', { targetType: 'party', action: 'homepage', extra: '{partyId' }],
  ])('%s opens nothing', (_, payload) => expect(pushTarget(payload)).toBeUndefined())

  it('reads the payload with its ids digit for digit, and switches to a tab', () => {
    vi.spyOn(console, 'info').mockImplementation(() => {})
    uniPushReceive({ payload: '{"targetType":"schedule","action":"hour1","targetId":1765432109876543211}' })
    expect(go.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/party/index', 'sessionId=1765432109876543211')
    // No row names this action for a site, so the row open to any action applies, and its page is
    // a tab.
    uniPushReceive({ payload: JSON.stringify({ targetType: 'site', action: 'homepage', extra }) })
    expect(go.switchTab).toHaveBeenCalledExactlyOnceWith('/pages/station/index', `siteId=${id('siteId')}`)
    // None of these has a payload that can be read, so the count stays at the one call from above.
    for (const notice of [undefined, {}, { payload: 'plain words' }]) uniPushReceive(notice)
    expect(go.navigateTo).toHaveBeenCalledOnce()
  })
})
