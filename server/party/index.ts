/*
 * Puts the party part of the server together. The shared tables are created first, then each
 * family registers its handlers on the same core, and the film and the seeds follow.
 */
import { readFileSync } from 'node:fs'
import type { Family } from '../core'
import { filmUrl, seedParties } from './seed/seed'
import { album } from './album'
import { applications } from './applications'
import { closing } from './closing'
import { feed } from './feed'
import { forward } from './forward'
import { groupBuy } from './group-buy'
import { history } from './history'
import { join } from './join'
import { leaving } from './leaving'
import { members } from './members'
import { mine } from './mine'
import { partySchema } from './party'
import { publishing } from './publish'
import { promotion } from './promotion'
import { questions } from './questions'
import { ratings } from './ratings'
import { record } from './record'
import { reviews } from './reviews'
import { schedule } from './schedule'
import { scheduleReminders } from './schedule-reminders'
import { seedRatings } from './seed/ratings'
import { joinStates } from './states/join'
import { look } from './states/look'
import { ticketStates } from './states/tickets'
import { sales } from './sales'
import { tickets } from './tickets'

/** Parties and signing up for them: from the home feed to the ticket. */
export const party: Family = (core) => {
  core.db.schema(partySchema)
  for (const family of [
    record, join, applications, ratings, reviews, mine, leaving, closing, members, groupBuy, questions, album, feed, forward,
    publishing, promotion, schedule, scheduleReminders, tickets, sales, joinStates, ticketStates, look,
  ]) family(core)
  // Read once at start and kept in memory for all requests; if the file is missing, the server
  // fails here and not at the first request.
  const film = readFileSync(new URL('./seed/camp.webm', import.meta.url))
  core.http.get(filmUrl, (_request, reply) => reply.type('video/webm').send(film))
  core.seed(() => seedParties(core))
  core.seed(() => seedRatings(core))
  // Called apart from the other families because it registers a seed of its own, which picks from
  // the stored parties and therefore has to stand behind `seedParties`.
  history(core)
}
