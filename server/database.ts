import { mkdirSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import Sqlite from 'better-sqlite3'
import { table } from '@/runtime/table'

type Value = string | number | null | Buffer
type Row = Record<string, unknown>

/** Part of a query, with its values. */
export type Condition = [sql: string, ...values: (string | number)[]]

/** A table, index or view, with the text that made it. */
interface Part {
  type: string
  name: string
  sql: string
}

/** Whoever starts the server anew may do so before the former one has ended. */
const options = { timeout: 1000 }

/** Whether it tells of the place where the data lie, and nothing of what was to be kept there. */
export const isNoRoom = (error: unknown) =>
  error instanceof Sqlite.SqliteError && /^SQLITE_(FULL|IOERR|READONLY|CANTOPEN)/.test(error.code)

const partsIn = (sqlite: Sqlite.Database, schema = 'main') => sqlite.prepare<[], Part>(
  `select type, name, sql from ${schema}.sqlite_master where sql is not null and name not like 'sqlite_%' order by rowid`).all()

/** What a file holds, or what SQLite makes of these schemas. */
const partsOf = (file: string, schemas = '') => {
  const sqlite = new Sqlite(file, options)
  try {
    return partsIn(sqlite.exec(schemas))
  } finally {
    sqlite.close()
  }
}

/**
 * Which file follows which. Those without a number are earlier versions' alone: these empty what they don't know, and can
 * have left a whole copy beside a torn file.
 */
const numberOf = (name: string) =>
  table({ 'velmora.db.old': -1, 'velmora.db': 0 })[name] ?? Number(/^velmora-(\d+)\.db$/.exec(name)?.[1])

/** SQLite with its statements prepared once. Ids are text, money is integer cents, times are ms. */
export class Database {
  private sqlite!: Sqlite.Database
  private readonly schemas: string[] = []
  private readonly additions: { table?: string; column?: string; work: () => void }[] = []
  private readonly statements = new Map<string, Sqlite.Statement>()

  /** Without a folder the data live in memory. Its clock may be shifted. */
  constructor(private readonly folder?: string, readonly now = Date.now) {}

  one<T = Row>(sql: string, ...values: Value[]) {
    return this.prepare(sql).get(...values) as T | undefined
  }

  all<T = Row>(sql: string, ...values: Value[]) {
    return this.prepare(sql).all(...values) as T[]
  }

  /** Answers how many rows changed. */
  run(sql: string, ...values: Value[]) {
    return this.prepare(sql).run(...values).changes
  }

  /** Names of tables and columns come from code, never from a request. */
  insert(table: string, row: Record<string, Value>) {
    const names = Object.keys(row)
    this.run(`insert into ${table} (${names}) values (${names.map(() => '?')})`, ...Object.values(row))
  }

  /** The same, in the place of a row that has its key already. */
  put(table: string, row: Record<string, Value>) {
    const names = Object.keys(row)
    this.run(`insert or replace into ${table} (${names}) values (${names.map(() => '?')})`, ...Object.values(row))
  }

  /** Tells of tables; they are made once every family has told of its own. */
  schema(sql: string) {
    this.schemas.push(sql)
  }

  /**
   * What data from before this table, or before a column as in "signUp.rebate", need beside its default: `work` runs
   * once, after all rows have come over. `old.signUp` holds them as they were.
   */
  since(part: string, work: () => void) {
    const [table, column] = part.split('.')
    this.additions.push({ table, column, work })
  }

  /**
   * Opens the data. Where their tables are others than those told of, all rows come over into a new file, or none;
   * the old one stays as it was, and its name is answered. Other indexes are made where the data lie.
   */
  build() {
    const schemas = this.schemas.join(';\n')
    const wanted = partsOf(':memory:', schemas)
    const former = this.latest(wanted[0]!.name)
    const isCompared = ({ type, name }: Part) =>
      type !== 'index' && (type !== 'table' || wanted.some((part) => part.name === name))
    const isCurrent = former && numberOf(former) > 0 &&
      isDeepStrictEqual(partsOf(this.pathOf(former)).filter(isCompared), wanted.filter(isCompared))
    const next = Math.max(numberOf(former ?? 'velmora.db'), 0) + 1
    this.sqlite = new Sqlite(this.pathOf(isCurrent ? former : `velmora-${next}.db`), options)
    // What one server did, the pages of another one wouldn't hear of.
    this.sqlite.pragma('locking_mode = exclusive')
    try {
      if (isCurrent) this.transaction(() => this.index(wanted))
      else this.fill(schemas, wanted, former)
      // Not before: a new file would be written twice.
      this.sqlite.pragma('journal_mode = WAL')
    } catch (error) {
      this.close()
      throw error
    }
    return isCurrent ? undefined : former
  }

  transaction<T>(work: () => T): T {
    return this.sqlite.transaction(work).immediate()
  }

  /** Whether a transaction is open. */
  get isBusy() {
    return this.sqlite.inTransaction
  }

  clear() {
    for (const { type, name } of partsIn(this.sqlite)) if (type === 'table') this.run(`delete from "${name}"`)
  }

  close() {
    this.sqlite.close()
  }

  private pathOf(name: string) {
    return this.folder ? join(this.folder, name) : ':memory:'
  }

  /** The newest file that is whole: a start can have been cut short. */
  private latest(firstTable: string) {
    if (!this.folder) return undefined
    mkdirSync(this.folder, { recursive: true })
    return readdirSync(this.folder).filter((name) => numberOf(name) > -2).sort((one, other) => numberOf(other) - numberOf(one))
      .find((name) => partsOf(this.pathOf(name)).some((part) => part.name === firstTable))
  }

  private index(wanted: Part[]) {
    const known = partsIn(this.sqlite)
    const missingIn = (parts: Part[]) => ({ type, name, sql }: Part) =>
      type === 'index' && !parts.some((part) => part.name === name && part.sql === sql)
    for (const { name } of known.filter(missingIn(wanted))) this.sqlite.exec(`drop index "${name}"`)
    for (const { sql } of wanted.filter(missingIn(known))) this.sqlite.exec(sql)
  }

  private fill(schemas: string, wanted: Part[], former?: string) {
    if (former) this.sqlite.prepare('attach ? as old').run(this.pathOf(former))
    this.transaction(() => {
      this.sqlite.exec(schemas)
      if (former) this.bringOver(wanted)
    })
    if (former) this.sqlite.exec('detach old')
  }

  private bringOver(wanted: Part[]) {
    const columnsOf = (table: string, schema: string) =>
      this.sqlite.prepare('select name from pragma_table_info(?, ?)').pluck().all(table, schema) as string[]
    for (const { type, name, sql } of partsIn(this.sqlite, 'old').filter((part) => part.type === 'table')) {
      const part = wanted.find((one) => one.name === name)
      // What only another version knows comes along.
      if (!part) this.sqlite.exec(sql)
      else if (part.type !== type) continue
      const known = columnsOf(name, 'old')
      const columns = columnsOf(name, 'main').filter((column) => known.includes(column)).map((column) => `"${column}"`)
      // Some lists go by the order in which rows were made.
      this.sqlite.exec(`insert into main."${name}" (${columns}) select ${columns} from old."${name}" order by rowid`)
    }
    for (const { table, column, work } of this.additions) {
      const known = columnsOf(table!, 'old')
      if (column ? !known.includes(column) : !known.length) work()
    }
  }

  private prepare(sql: string) {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.sqlite.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}
