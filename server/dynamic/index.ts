import type { Family } from '../core'
import { dynamicSchema } from './dynamic'
import { feed } from './feed'
import { publish } from './publish'
import { seedDynamics } from './seed/seed'
import { states } from './states'
import { thread } from './thread'

/** Posts and articles: writing them, the feeds, comments, likes and favourites. */
export const dynamic: Family = (core) => {
  core.db.schema(dynamicSchema)
  for (const family of [thread, publish, feed, states]) family(core)
  core.seed(() => seedDynamics(core))
}
