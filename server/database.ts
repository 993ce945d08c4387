import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'

type Value = string | number | null | Buffer
type Row = Record<string, unknown>

/** SQLite with its statements prepared once. Ids are text, money is integer cents, times are ms. */
export class Database {
  private readonly sqlite: Sqlite.Database
  private readonly statements = new Map<string, Sqlite.Statement>()

  /** Without a folder the data live in memory. */
  constructor(folder?: string) {
    if (folder) mkdirSync(folder, { recursive: true })
    this.sqlite = new Sqlite(folder ? join(folder, 'velmora.db') : ':memory:')
    this.sqlite.pragma('journal_mode = WAL')
  }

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

  /** Creates tables: for use while the server starts. */
  schema(sql: string) {
    this.sqlite.exec(sql)
  }

  transaction<T>(work: () => T): T {
    return this.sqlite.transaction(work).immediate()
  }

  /** Whether a transaction is open. */
  get isBusy() {
    return this.sqlite.inTransaction
  }

  clear() {
    const tables = this.all<{ name: string }>("select name from sqlite_master where type = 'table'")
    for (const { name } of tables) this.run(`delete from "${name}"`)
  }

  close() {
    this.sqlite.close()
  }

  private prepare(sql: string) {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.sqlite.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}
