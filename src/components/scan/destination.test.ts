/*
 * Checks which page and query a scanned text leads to. Text that is not JSON is matched against
 * the configured link beginnings, while valid JSON goes to a check page chosen by the scan kind.
 * The helper joins page and query into one address, or passes on undefined when there is no
 * destination.
 */
import { describe, expect, it } from 'vitest'
import { destinationOf, type ScanKind } from './destination'

const web = 'https://m.example.com'
/**
 * The community's beginning is left empty, so that a link to a community matches nothing.
 */
const params = {
  'party.homepage.h5.url': `${web}/party`,
  'party.session.homepage.h5.url': `${web}/party/session`,
  'talk.group.homepage.h5.url': `${web}/wish`,
  'dynamic.homepage.h5.url': `${web}/dynamic`,
  'user.homepage.h5.url': `${web}/user`,
  'community.homepage.h5.url': '',
  'site.homepage.h5.url': `${web}/site`,
}
const scan = (text: string, kind: ScanKind = 2, known: Record<string, string> = params) => {
  const found = destinationOf(text, { source: '77', kind, params: known })
  return found && `${found.page}?${found.query}`
}
const master = '/pages/user/ticket/check/master'
const user = '/pages/user/ticket/check/user'

describe('a scanned text', () => {
  // The first key with a value wins, so `sessionId` hides `partyId` when a link has both. Values
  // are encoded again, which keeps the `&` in a site's id from adding a second parameter.
  it.each([
    [`${web}/party?partyId=5`, '/pages/party/index?partyId=5'],
    [`${web}/party?partyId=5&inviteCode=AB12`, '/pages/party/index?partyId=5&inviteCode=AB12'],
    [`${web}/party?partyId=5&sessionId=6`, '/pages/party/index?sessionId=6'],
    // The party's prefix begins the session's too, and comes first.
    [`${web}/party/session?from=poster&sessionId=6`, '/pages/party/index?sessionId=6'],
    [`${web}/wish?groupId=7`, '/pages/partyWish/view?groupId=7'],
    [`${web}/dynamic?a=1&dynamicId=8#top`, '/pages/dynamic/index?dynamicId=8'],
    [`${web}/user|userId=9`, '/pages/user/index?userId=9'],
    [`${web}/site?siteId=1%26siteId%3D2`, '/pages/site/index?siteId=1%26siteId%3D2'],
    [`${web}/community?communityId=9`, undefined],
    ['https://elsewhere.example/party?partyId=5', undefined],
    ['hello', undefined],
    ['', undefined],
  ])('that is a link leads to what was shared: %s', (text, address) => {
    expect(scan(text)).toBe(address)
  })

  it('opens nothing while no links are known', () => {
    expect(scan(`${web}/party?partyId=5`, 2, {})).toBeUndefined()
  })

  // The ids are what the check pages receive: `ticketId` for kind 1, `sessionId` for kind 2.
  // 9007199254740993 is above the largest safe integer and would be rounded as a plain number, so
  // it must arrive digit for digit. An object is no id and gives the word `undefined`, as do
  // records without the key and JSON that is no record.
  it.each<[text: string, ticketId: string, sessionId: string]>([
    ['{"ticketId":"12","App":"Velmora"}', '12', 'undefined'],
    ['{"sessionId":9007199254740993,"App":"Velmora"}', 'undefined', '9007199254740993'],
    ['{"ticketId":"1&sessionId=2","sessionId":{"a":1}}', '1%26sessionId%3D2', 'undefined'],
    ['6901234567892', 'undefined', 'undefined'],
    ['null', 'undefined', 'undefined'],
    ['[]', 'undefined', 'undefined'],
    ['"ticketId"', 'undefined', 'undefined'],
    ['true', 'undefined', 'undefined'],
  ])('that is JSON leads to the check pages, without an id where it has none: %s', (text, ticketId, sessionId) => {
    expect(scan(text, 1)).toBe(`${master}?sessionId=77&ticketId=${ticketId}`)
    // The kind may also be a string, as it is compared after conversion to a number.
    expect(scan(text, '1')).toBe(`${master}?sessionId=77&ticketId=${ticketId}`)
    expect(scan(text, 2)).toBe(`${user}?sessionId=${sessionId}`)
  })
})
