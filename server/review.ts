import { table } from '@/runtime/table'
import type { Core, Family } from './core'
import type { Database } from './database'
import { refuse } from './refusal'
import { text } from './values'

/** What one person waits for. */
interface Waiting {
  id: string
  /** What the card says of it. */
  subject: string
}

interface Reviewed {
  waiting: (db: Database, userId: string) => Waiting[]
  /** Runs once for each thing that waits. */
  decide: (core: Core, id: string, isPassed: boolean, reason: string) => void
  /** What the card's two buttons say; "通过" and "拒绝" without it. */
  choices?: [passed: string, refused: string]
}

/**
 * What people of the operator decide. Nobody does so here: a card on the waiting person's own page lets them
 * play the reviewer. Each kind says what waits and what a decision brings about.
 */
export const reviews = table<Reviewed>()

/** Lets the card come up, now that something waits. */
export const askReview = (core: Core) => core.send({ kind: 'review' })

export const review: Family = (core) => {
  const { db, local } = core

  local.get('/local/reviews', ({ userId }) =>
    Object.entries(reviews).flatMap(([kind, { waiting, choices = ['通过', '拒绝'] }]) =>
      waiting(db, userId).map((one) => ({ ...one, kind, choices }))))

  /** `isPassed`, or the `reason` of a refusal. The id is the one that the list tells: for an authentication the person's. */
  local.post('/local/review/:kind/:id', ({ params, body }) => {
    const { decide } = reviews[params.kind] ?? refuse(`kinds: ${Object.keys(reviews).join(', ')}`)
    decide(core, params.id, body.isPassed === true, text(body.reason, 200))
  })
}
