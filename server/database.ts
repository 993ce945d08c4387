import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'

type Value = string | number | null | Buffer
type Row = Record<string, unknown>

/** Part of a query, with its values. */
export type Condition = [sql: string, ...values: (string | number)[]]

interface Table {
  name: string
  sql: string
}

const tablesOf = "select name, sql from sqlite_master where type = 'table'"

/** SQLite with its statements prepared once. Ids are text, money is integer cents, times are ms. */
export class Database {
  private readonly sqlite: Sqlite.Database
  /** By the group of families that told of them. */
  private readonly schemas: string[][] = []
  private readonly statements = new Map<string, Sqlite.Statement>()

  /** Without a folder the data live in memory. Its clock may be shifted. */
  constructor(folder?: string, readonly now = Date.now) {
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

  /** The same, in the place of a row that has its key already. */
  put(table: string, row: Record<string, Value>) {
    const names = Object.keys(row)
    this.run(`insert or replace into ${table} (${names}) values (${names.map(() => '?')})`, ...Object.values(row))
  }

  /** Tells of tables; they are made once every family has told of its own. */
  schema(sql: string) {
    if (!this.schemas.length) this.nextGroup()
    this.schemas.at(-1)!.push(sql)
  }

  /** Tables told of from here on are renewed apart from those before. */
  nextGroup() {
    this.schemas.push([])
  }

  /**
   * Makes the tables. Where a file has others than these, it is copied beside, and all tables are made anew:
   * `seed` fills them, and then every group whose own tables haven't changed gets its old rows back.
   * All other rows refer to those of the first group. Answers whether anything was renewed.
   */
  build(seed: () => void) {
    const wanted = this.wantedTables()
    const found = new Map(this.tables().map(({ name, sql }) => [name, sql]))
    const isKept = wanted.map((tables) => tables.every(({ name, sql }) => found.get(name) === sql))
    const isOld = found.size > 0 && isKept.includes(false)
    const old = `${this.sqlite.name}.old`
    if (isOld) {
      rmSync(old, { force: true })
      this.sqlite.prepare('vacuum into ?').run(old)
      for (const name of found.keys()) this.sqlite.exec(`drop table "${name}"`)
    }
    this.sqlite.exec(this.schemas.flat().join(';\n'))
    if (!isOld) return false

    this.transaction(seed)
    if (isKept[0]) this.bringBack(old, wanted.filter((_, group) => isKept[group]).flat())
    return true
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

  private bringBack(old: string, tables: Table[]) {
    this.sqlite.prepare('attach ? as old').run(old)
    this.transaction(() => {
      for (const { name } of tables) {
        this.sqlite.exec(`delete from main."${name}"; insert into main."${name}" select * from old."${name}"`)
      }
    })
    this.sqlite.exec('detach old')
  }

  /** What SQLite would make of the schemas, group by group. */
  private wantedTables() {
    const scratch = new Sqlite(':memory:')
    const known = new Set<string>()
    const groups = this.schemas.map((schemas) => {
      scratch.exec(schemas.join(';\n'))
      const tables = scratch.prepare<[], Table>(tablesOf).all().filter(({ name }) => !known.has(name))
      for (const { name } of tables) known.add(name)
      return tables
    })
    scratch.close()
    return groups
  }

  private tables() {
    return this.all<Table>(tablesOf)
  }

  private prepare(sql: string) {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.sqlite.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}
