import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { expect, it, onTestFinished } from 'vitest'
import { Database } from './database'

it('renews only what has changed, and everything with the people', () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  /** Opens the file with these tables, and says what they hold. */
  const open = (people: string, notes: string, given?: string) => {
    const db = new Database(folder)
    db.schema(`create table if not exists person (${people})`)
    db.nextGroup()
    db.schema(`create table if not exists note (${notes})`)
    db.nextGroup()
    db.schema('create table if not exists post (name text); create index if not exists named on post (name)')
    const tables = ['person', 'note', 'post']
    const isNew = db.build(() => tables.forEach((table) => db.insert(table, { name: 'seed' })))
    if (given) for (const table of tables) db.insert(table, { name: given })
    const held = tables.map((table) => db.all<{ name: string }>(`select name from ${table}`).map(({ name }) => name).join())
    db.close()
    return [isNew, ...held]
  }
  expect(open('name text', 'name text', 'own')).toEqual([false, 'own', 'own', 'own'])
  expect(open('name text', 'name text')).toEqual([false, 'own', 'own', 'own'])
  expect(open('name text', 'name text, age integer')).toEqual([true, 'own', 'seed', 'own'])
  expect(open('name text, age integer', 'name text, age integer')).toEqual([true, 'seed', 'seed', 'seed'])

  const old = new Sqlite(join(folder, 'velmora.db.old'))
  expect(old.prepare('select name from person').all()).toEqual([{ name: 'own' }])
  old.close()
})
