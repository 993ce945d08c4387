import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { expect, it, onTestFinished } from 'vitest'
import { Database } from './database'

it('is for one server at a time, and brings all rows into a new file when tables change, or none', () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = (schema: string, addition?: [part: string, sql: string]) => {
    const db = new Database(folder)
    db.schema(schema)
    if (addition) db.since(addition[0], () => db.run(addition[1]))
    return { db, former: db.build() }
  }
  const first = 'create table if not exists person (name text unique, home text); create table if not exists note (text text)'
  const { db } = open(first)
  for (const name of ['b', 'a']) db.insert('person', { name, home: name.toUpperCase() })
  db.insert('note', { text: 'kept' })
  expect(() => open(first)).toThrow('locked')
  db.close()

  const again = open(first)
  expect(again.former).toBeUndefined()
  again.db.close()

  // Indexes change where the data lie.
  for (const [index, known] of [['create index byHome', 0], ['create unique index byHome', 1], ['', undefined]] as const) {
    const indexed = open(index ? `${first}; ${index} on person (home)` : first)
    const found = indexed.db.one<{ isUnique: number }>("select [unique] isUnique from pragma_index_list('person') where name = 'byHome'")
    expect([indexed.former, found?.isUnique]).toEqual([undefined, known])
    indexed.db.close()
  }

  const second = "create table if not exists person (name text unique, city text, age integer default 7)"
  const rename = 'update person set city = (select home from old.person former where former.name = person.name)'
  // What fails half-way leaves nothing behind that the next start would take for the data.
  expect(() => open(second, ['person.city', 'insert into person select * from person'])).toThrow()
  const later = open(second, ['person.city', rename])
  expect([later.former, later.db.all('select * from person')])
    .toEqual(['velmora-1.db', [{ name: 'b', city: 'B', age: 7 }, { name: 'a', city: 'A', age: 7 }]])
  later.db.close()

  // An earlier version opens it, and has the table back that the later one didn't know.
  const back = open(first)
  expect([back.former, back.db.all('select name, home from person'), back.db.all('select * from note')])
    .toEqual(['velmora-2.db', [{ name: 'b', home: null }, { name: 'a', home: null }], [{ text: 'kept' }]])
  back.db.close()
  expect(readdirSync(folder).filter((name) => name.endsWith('.db'))).toEqual(['velmora-1.db', 'velmora-2.db', 'velmora-3.db'])
})

it('takes the copy where an earlier version has torn the file', () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  new Sqlite(join(folder, 'velmora.db.old')).exec("create table person (name text); insert into person values ('a')").close()
  new Sqlite(join(folder, 'velmora.db')).exec('create table note (text text)').close()
  for (const former of ['velmora.db.old', undefined]) {
    const db = new Database(folder)
    db.schema('create table if not exists person (name text)')
    expect([db.build(), db.all('select * from person')]).toEqual([former, [{ name: 'a' }]])
    db.close()
  }
})
