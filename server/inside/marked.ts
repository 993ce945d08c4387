import type { Database } from '../database'
import { isVisible as isPostVisible, type Dynamic } from '../dynamic/dynamic'
import { isVisible as isPartyVisible, type Party } from '../party/party'
import { isVisible as isTalkVisible, type Talk } from '../talk/talk'

export interface Content {
  dynamic: Dynamic
  party: Party
  talk: Talk
}

const rules: { [Kind in keyof Content]: (db: Database, viewer: string, row: Content[Kind]) => boolean } = {
  dynamic: isPostVisible, party: isPartyVisible, talk: isTalkVisible,
}

/** What a mark stands on. Whoever has marked something reads it no further than anybody else: its author may close it. */
export const readMarked = <Kind extends keyof Content>(db: Database, viewer: string, kind: Kind, id: string) => {
  const row = db.one<Content[Kind]>(`select * from ${kind} where ${kind}Id = ?`, id)
  return row && rules[kind](db, viewer, row) ? row : undefined
}
