import type { Core, Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'

export type Asset = 'cash' | 'pelbo' | 'commission'

interface Movement {
  /** In cents (Pelbo and commission have two decimals too); negative when it is spent. */
  amount: number
  /** What the person reads in the list of movements. */
  comment: string
  /** What it was for: a sign-up, an order … */
  refId?: string
  assetType?: Asset
  secondTradeType?: string
  /** Whose income it is a share of. */
  fromUserId?: string
}

/** A movement as it is kept. */
export interface Flow {
  amount: number
  balance: number
  comment: string
  secondTradeType: string
  createTime: number
}

export const balance = (db: Database, userId: string, assetType: Asset = 'cash') =>
  db.one<{ money: number }>('select money from asset where userId = ? and assetType = ?', userId, assetType)?.money ?? 0

/** The one way in which money of a person changes; refuses what the balance does not cover. */
export const move = ({ db, id, now }: Core, userId: string, movement: Movement) => {
  const { amount, comment, refId = '', assetType = 'cash', secondTradeType = '', fromUserId = '' } = movement
  const money = balance(db, userId, assetType) + amount
  if (money < 0) refuse('余额不足')
  db.run(`insert into asset values (?, ?, ?, 0) on conflict do update set money = excluded.money`,
    userId, assetType, money)
  db.insert('flow', {
    flowId: id(), userId, assetType, amount, balance: money, comment, refId, secondTradeType,
    fromUserId, createTime: now(),
  })
}

export const assets: Family = ({ db }) => db.schema(`
  create table if not exists asset (
    userId text, assetType text, money integer, freeze integer, primary key (userId, assetType)
  );
  create table if not exists flow (
    flowId text primary key, userId text, assetType text, amount integer, balance integer,
    comment text, refId text, secondTradeType text, fromUserId text, createTime integer
  );
  create index if not exists flowUser on flow (userId, assetType);
`)
