/*
 * Serves what is needed to pass a party on: a summary of the party or of one session, a text with
 * a link, and the count of forwards. Lookups go through `seeParty` with the viewer, so nobody can
 * share what they may not see. The two summaries then answer null, while the text and the forward
 * fail as not found.
 */
import { forwardApi } from '@/api/forwardApi'
import { partyApi } from '@/api/partyApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { Core, Family } from '../core'
import { remind } from '../message/reminders'
import { missing } from '../refusal'
import { text } from '../values'
import { aboutParty, leadingSession, seeParty, sessionsOf, type Party, type Session } from './party'

/**
 * The start time comes from the session passed in, so a shared party shows its leading session and
 * a shared session its own.
 */
const summary = (party: Party, { startTime }: Session) => {
  const { partyId, communityId, subject, resourceList, brightPoints, addressType, address, website } = party
  return { partyId, communityId, subject, resourceList: JSON.parse(resourceList), startTime, brightPoints, addressType, address, website }
}

/** A party as others pass it on. */
export const forward: Family = (core: Core) => {
  const { api, db, now } = core

  api.on(partyApi.getShareparty, { open: true }, ({ userId, params }) => {
    const party = seeParty(db, userId, params.id)
    return party ? summary(party, leadingSession(sessionsOf(db, party.partyId), now())) : null
  })

  /** Its line breaks are written out; whoever copies it makes them real. */
  api.on(partyDetailApi.getPartyCommandText, { open: true }, ({ userId, params, origin }) => {
    const { subject, partyId } = seeParty(db, userId, params.id) ?? missing('局')
    return `${subject}\\n${origin}/pages/party/index?isShare=1&partyId=${partyId}`
  })

  api.on(partyApi.getSharesession, { open: true }, ({ userId, params }) => {
    const session = db.one<Session>('select * from partySession where sessionId = ?', params.id)
    const party = session && seeParty(db, userId, session.partyId)
    return party ? summary(party, session) : null
  })

  api.on(forwardApi.setPartyForward, ({ userId, body }) => {
    const party = seeParty(db, userId, text(body.id)) ?? missing('局')
    // Adding within the statement spares reading the number first, so no forward is counted from a
    // stale value.
    db.run('update party set forwardNum = forwardNum + 1 where partyId = ?', party.partyId)
    remind(core, {
      userId: party.userId, senderId: userId, targetType: 'party', action: 'forward', ...aboutParty(party),
      content: `转发了您的活动「${party.subject}」`,
    })
  })
}
