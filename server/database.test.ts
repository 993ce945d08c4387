import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { expect, it, onTestFinished } from 'vitest'
import { Database } from './database'

it('keeps its rows over a restart, and puts a file of an older version aside', () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = (sql: string) => {
    const db = new Database(folder)
    db.schema(sql)
    return { db, isOld: db.build() }
  }
  const first = open('create table if not exists note (name text)')
  first.db.insert('note', { name: 'a' })
  first.db.close()

  const again = open('create table if not exists note (name text)')
  expect([again.isOld, again.db.all('select * from note')]).toEqual([false, [{ name: 'a' }]])
  again.db.close()

  const next = open('create table if not exists note (name text, age integer)')
  expect([next.isOld, next.db.all('select age from note')]).toEqual([true, []])
  next.db.close()
  const old = new Sqlite(join(folder, 'velmora.db.old'))
  expect(old.prepare('select * from note').all()).toEqual([{ name: 'a' }])
  old.close()
})
