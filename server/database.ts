import { createHash } from 'node:crypto'
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'

type Value = string | number | null | Buffer
type Row = Record<string, unknown>

/** SQLite with its statements prepared once. Ids are text, money is integer cents, times are ms. */
export class Database {
  private readonly sqlite: Sqlite.Database
  private readonly schemas: string[] = []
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

  /** Tells of tables; they are made once every family has told of its own. */
  schema(sql: string) {
    this.schemas.push(sql)
  }

  /**
   * Makes the tables. A file whose tables are of another version is put aside, since it serves a demo only.
   * Answers whether that was so.
   */
  build() {
    const sql = this.schemas.join(';\n')
    const version = createHash('md5').update(sql).digest().readInt32BE()
    const found = this.sqlite.pragma('user_version', { simple: true })
    const isOld = found !== version && this.tables().length > 0
    if (isOld) {
      const old = `${this.sqlite.name}.old`
      rmSync(old, { force: true })
      this.sqlite.prepare('vacuum into ?').run(old)
      for (const { name } of this.tables()) this.sqlite.exec(`drop table "${name}"`)
    }
    this.sqlite.exec(sql)
    this.sqlite.pragma(`user_version = ${version}`)
    return isOld
  }

  transaction<T>(work: () => T): T {
    return this.sqlite.transaction(work).immediate()
  }

  /** Whether a transaction is open. */
  get isBusy() {
    return this.sqlite.inTransaction
  }

  clear() {
    for (const { name } of this.tables()) this.run(`delete from "${name}"`)
  }

  close() {
    this.sqlite.close()
  }

  private tables() {
    return this.all<{ name: string }>("select name from sqlite_master where type = 'table'")
  }

  private prepare(sql: string) {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.sqlite.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}
