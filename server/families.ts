import { authentication } from './identity/authentication'
import { login } from './account/login'
import { payPassword } from './identity/pay-password'
import { sms } from './identity/sms'
import { art } from './art'
import { chat } from './chat'
import { memberCards } from './community/cards'
import { community } from './community/community'
import { communityContent } from './inside/content'
import { curation } from './inside/curation'
import { formExport } from './community/formExport'
import { gifts } from './community/gift'
import { summaries } from './community/info'
import { joining } from './community/joining'
import { communityLists } from './community/lists'
import { membership } from './community/membership'
import { communityPeople } from './community/people'
import { pins } from './inside/pins'
import { rights } from './community/rights'
import { communityRoles } from './community/roles'
import { communitySearch } from './inside/search'
import { communitySetup } from './community/setup'
import { titles } from './community/titles'
import { showWindows } from './community/windows'
import { communityTeam } from './community/team'
import { categories } from './config/categories'
import { configuration } from './config/config'
import type { Family } from './core'
import { dynamic } from './dynamic'
import { map } from './map'
import { examine } from './account/examine'
import { officialNotices } from './message/official'
import { reminders } from './message/reminders'
import { notificationRules } from './message/rules'
import { party } from './party'
import { teams } from './party/teams'
import { cards } from './promote/cards'
import { invitations } from './promote/invitations'
import { pelbo } from './promote/pelbo'
import { promote } from './promote/promote'
import { team } from './promote/team'
import { requests } from './requests'
import { review } from './review'
import { siteContent } from './site/content'
import { siteCuration } from './site/curation'
import { siteDirectory } from './site/directory'
import { siteRelations } from './site/relations'
import { seedRelations } from './site/seedRelations'
import { storage } from './storage/storage'
import { talkQuestions } from './talk/questions'
import { rooms } from './talk/rooms'
import { talk } from './talk/talk'
import { today } from './today'
import { blocks } from './user/blocks'
import { contacts } from './user/contacts'
import { drafts } from './user/drafts'
import { favourites } from './account/favourites'
import { feedback } from './user/feedback'
import { found } from './user/found'
import { profiles } from './account/profiles'
import { ownTags } from './user/tags'
import { assets } from './wallet/assets'
import { cashier } from './wallet/cashier'
import { payoutAccounts } from './wallet/payout'
import { wallet } from './wallet/wallet'
import { withdrawals } from './wallet/withdrawal'

/**
 * The local server stands in for everything outside the app. Files beside this one serve every family; a family's
 * folder holds its tables and endpoints, its part of the demo world (`seed`) and starting states of journeys
 * (`states`). How to add one:
 *
 *   export const books: Family = ({ api, db, seed }) => {
 *     db.schema('create table if not exists book (bookId text primary key, userId text, name text)')
 *     api.on(bookApi.getBook, { open: true }, ({ params }) =>
 *       db.one<Book>('select bookId, name from book where bookId = ?', params.id) ?? missing('书'))
 *     api.on(bookApi.setName, ({ userId, body }) => { … text(body.name) … })
 *     seed(() => db.insert('book', { … }))
 *   }
 *
 * `bookApi.getBook` is the line in `src/api/` that the pages call: it says where the endpoint is, what comes
 * and what is answered. A field that the answer's type lacks fails the type check. Without `open`
 * strangers get a 401. Two ids in the path are `params.first` and `params.second`.
 *
 * A `make` or `publish` line whose work can be deleted says with `stands` whether it is still there, and makes it with
 * `newId()`. Whatever is asked to go and has gone already counts as done: the first answer may have got lost.
 *
 * People's data outlive a change of tables. Rows from before a column get its default, so it has one unless nothing
 * is right for them; what has to be worked out stands beside the table: `db.since('book.price', () => { … })`.
 *
 * What several families ask is answered once: `rightsIn` (what somebody may do in a community), `seeParty`,
 * `hasBlocked`, `remind` (tells a person what another did), `move` (money), `earn` (income),
 * `verifiedName`, `askReview` (the operator's decision, see `review.ts`), `sale` (what the payment sheet sells).
 *
 * A socket takes the upgrade event of `core.server` for its own path, finds the person behind a
 * chat token with `core.whoseChat(token)`, and passes on what families say with `core.send({ userId, kind, … })`
 * by listening with `core.onNotice(notice => …)`; a notice without a userId is for every open page.
 */

/** In the order of their seeds. */
export const families: Family[] = [
  sms, contacts, profiles, blocks, found, favourites, login, payPassword, authentication, review,
  configuration, categories,
  assets, cashier, payoutAccounts, wallet, withdrawals, invitations, cards, promote, pelbo, team,
  storage, map, art,
  community, membership, joining, gifts, communityLists, rights, summaries, communityTeam, titles, communityRoles,
  communityPeople, memberCards, showWindows, communitySetup, formExport,
  siteDirectory, siteRelations, seedRelations,
  chat, party, talk, rooms, talkQuestions, today,
  reminders, officialNotices, examine, notificationRules,
  dynamic, siteCuration, siteContent,
  communityContent, curation, pins, communitySearch,
  drafts, ownTags, teams, feedback, requests,
]
