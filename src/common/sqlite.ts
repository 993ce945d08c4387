import { ConversationType, type LocalMessage } from '@contracts/chat'
import { sqlite, type Row, type SqlValue, type Statement } from '@/platform/sqlite'
import { env } from './config'
import { getUserId } from './session'

/** Whose file it is: the signed-in person, as chat pages have it. */
export interface Owner {
  userId: string
  nickname: string
  avatar: string
}

export interface ChatRoom {
  userId: string
  groupId: string
  type: number | string
  createTime: number
  sentTime: number
  groupName: string
  groupAvatar: string
  content: string
  messageType: string
}

const tables = [
  `CREATE TABLE IF NOT EXISTS tb_system_message (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId NVARCHAR, toId NVARCHAR, content NVARCHAR,
    createTime TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP, isRead INTEGER DEFAULT 0)`,
  `CREATE TABLE IF NOT EXISTS tb_chat (
    id INTEGER PRIMARY KEY AUTOINCREMENT, userId NVARCHAR, toId NVARCHAR, toName NVARCHAR, toAvatar TEXT,
    talkId NVARCHAR, groupId TEXT, type NVARCHAR, title NVARCHAR, messageType NVARCHAR, content BLOB,
    createTime TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP, sentTime TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP)`,
  `CREATE TABLE IF NOT EXISTS tb_message (
    id INTEGER PRIMARY KEY AUTOINCREMENT, chatId INTEGER DEFAULT 0, talkId NVARCHAR, groupId NVARCHAR,
    type NVARCHAR, messageType NVARCHAR, userId NVARCHAR, toId NVARCHAR, userName NVARCHAR, toName NVARCHAR,
    userAvatar TEXT, toAvatar TEXT, title NVARCHAR, content BLOB, messageContent TEXT, textContent VARCHAR,
    imageUri NVARCHAR, remoteUrl NVARCHAR, duration NVARCHAR,
    createTime TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP, sentTime TIMESTAMP NULL DEFAULT CURRENT_TIMESTAMP,
    isRead INT DEFAULT 0, userIdRoad NVARCHAR, isMy INTEGER DEFAULT 0)`,
  'CREATE TABLE IF NOT EXISTS tb_outgoing (messageUId TEXT PRIMARY KEY, record TEXT)',
  'CREATE INDEX IF NOT EXISTS chatWith ON tb_chat (userId, toId)',
  'CREATE INDEX IF NOT EXISTS chatTime ON tb_chat (userId, sentTime)',
  'CREATE INDEX IF NOT EXISTS messageTime ON tb_message (sentTime)',
  'CREATE INDEX IF NOT EXISTS messageWith ON tb_message (toId, sentTime)',
  'CREATE INDEX IF NOT EXISTS messageIn ON tb_message (groupId, sentTime)',
]

/** Names of tables and columns come from this file; values are always bound. */
const isIt = (known: object) => Object.keys(known).map((name) => `${name} = ?`).join(' AND ')

const insertUnless = (table: string, row: Record<string, SqlValue>, known: Record<string, SqlValue>): Statement => {
  const names = Object.keys(row)
  return {
    sql: `INSERT INTO ${table} (${names.join(', ')}) SELECT ${names.map(() => '?').join(', ')}
      WHERE NOT EXISTS (SELECT 1 FROM ${table} WHERE ${isIt(known)})`,
    values: [...Object.values(row), ...Object.values(known)],
  }
}

/** Group applications are answered on a page of their own, so they only show as a conversation's latest word. */
const NOT_KEPT = '申请加入您的群聊'

/** A group notice of a kind that has no wording shows nothing. */
const isSilent = ({ messageType, content }: LocalMessage) => messageType === 'RC:GrpNtf' && !content

const isGroup = (record: LocalMessage) => Number(record.type) === 3

const conversationKey = (owner: Owner, record: LocalMessage) =>
  ({ userId: owner.userId, toId: isGroup(record) ? record.groupId : record.toId })

const latestOf = (record: LocalMessage) => ({
  toName: (isGroup(record) ? record.groupName : record.toName) ?? '',
  toAvatar: (isGroup(record) ? record.groupAvatar : record.toAvatar) ?? '',
  sentTime: record.sentTime,
  content: record.messageType === 'RC:ImgMsg' ? '' : record.content,
  messageType: record.messageType,
})

/** A conversation's row, where there is one, shows its latest message that has something to say. */
const showLatest = (owner: Owner, record: LocalMessage): Statement[] => {
  const key = conversationKey(owner, record)
  const latest = latestOf(record)
  const row = 'id = (SELECT MIN(id) FROM tb_chat WHERE userId = ? AND toId = ?)'
  return [
    {
      // A name or picture that could not be read leaves the known one.
      sql: `UPDATE tb_chat SET toName = COALESCE(NULLIF(?, ''), toName), toAvatar = COALESCE(NULLIF(?, ''), toAvatar)
        WHERE ${row}`,
      values: [latest.toName, latest.toAvatar, ...Object.values(key)],
    },
    ...(isSilent(record) ? [] : [{
      // One that a broken connection has delayed is not the latest any more.
      sql: `UPDATE tb_chat SET sentTime = ?, content = ?, messageType = ? WHERE ${row} AND NOT EXISTS
        (SELECT 1 FROM tb_message WHERE ${isGroup(record) ? "groupId = ? AND type <> '1'" : 'toId = ? AND type = ?'} AND sentTime > ?)`,
      values: [
        latest.sentTime, latest.content, latest.messageType, ...Object.values(key),
        key.toId, ...(isGroup(record) ? [] : [String(record.type)]), record.sentTime,
      ],
    }]),
  ]
}

const conversation = (owner: Owner, record: LocalMessage): Statement[] => {
  const key = conversationKey(owner, record)
  const { groupId, type, createTime } = record
  const row = { ...key, talkId: groupId, groupId, type, createTime, ...latestOf(record) }
  return [insertUnless('tb_chat', row, key), ...showLatest(owner, record)]
}

/** The service never gives one person's messages the same time. Names, and words made of them, can change. */
const identityOf = (owner: Owner, { toId, talkId, isMy, messageType, sentTime }: LocalMessage) => {
  const own = { userId: owner.userId, isMy, messageType, sentTime }
  return isMy ? own : { ...own, toId, talkId }
}

const message = (owner: Owner, record: LocalMessage): Statement => {
  const { toId, talkId, content } = record
  const identity = identityOf(owner, record)
  const row = {
    ...identity,
    toId,
    talkId,
    content,
    chatId: record.chatId,
    groupId: record.groupId,
    type: record.type,
    userName: owner.nickname,
    toName: record.toName,
    userAvatar: owner.avatar,
    toAvatar: record.toAvatar,
    imageUri: record.imageUri,
    remoteUrl: record.remoteUrl,
    duration: record.duration,
    createTime: record.createTime,
    isRead: 0,
  }
  // A message that is delivered again, or to two tabs at once, is kept once.
  return insertUnless('tb_message', row, identity)
}

/** What every stored record has, whoever built it; the caller's own record changes. */
const normalise = (record: LocalMessage) => {
  record.type ||= '1'
  if (Number(record.type) === 6) record.toId = record.groupId = record.talkId = 6
}

const isKept = (record: LocalMessage) =>
  !isSilent(record) && !(Number(record.type) === 6 && record.content.includes(NOT_KEPT))

const storing = (owner: Owner, record: LocalMessage): Statement[] => {
  normalise(record)
  // What the service has taken is no longer to be sent, whichever way this copy came.
  const sent = { sql: 'DELETE FROM tb_outgoing WHERE messageUId = ?', values: [record.messageUId ?? null] }
  return [sent, ...conversation(owner, record), ...(isKept(record) ? [message(owner, record)] : [])]
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

const failed = (words: string, error: unknown) => {
  console.error(words, JSON.stringify({ message: error instanceof Error ? error.message : String(error) }))
}

/** Opening and closing happen in the order they were asked for, and statements wait for them. */
let settled: Promise<unknown> = Promise.resolve()

const inTurn = <T>(step: () => Promise<T>): Promise<T> => {
  const done = settled.then(step)
  settled = done.catch(() => {})
  return done
}

let openPath = ''

const close = async () => {
  if (!openPath) return
  openPath = ''
  await sqlite.close(SQLite.dbName).catch((error) => failed('失败:', error))
}

const open = async (path: string) => {
  if (openPath === path) return
  await close()
  await sqlite.open(SQLite.dbName, path)
  openPath = path
}

const fileOf = (userId: string) => `velmoraDB-${userId}${env.SQL}.db`
const pathOf = (userId: string) => `_doc/velmora/${fileOf(userId)}`

/** Sets where the signed-in person's file is. */
const locate = () => {
  SQLite.dbH5Path = fileOf(getUserId())
  SQLite.dbPath = pathOf(getUserId())
  return SQLite.dbPath
}

const createTables = async () => {
  await sqlite.transaction(SQLite.dbName, tables.map((sql) => ({ sql })))
}

/** Opens the file and makes its tables. */
const prepare = async (path: string) => {
  await open(path).catch((error) => failed('失败:', error))
  await createTables().catch((error) => failed('失败:', error))
}

/** The last that was asked for, while more can join it. */
let gathering: { userId: string; statements: Statement[]; done: Promise<unknown> } | undefined

/** Works in the file of the person who was signed in when it was asked for, or fails. */
const run = async (statements: Statement[], userId = getUserId()) => {
  gathering = undefined
  await settled
  gathering = undefined
  // Right after a change of user a message can come before the new file was asked for.
  if (getUserId() && openPath !== locate()) await inTurn(() => prepare(SQLite.dbPath))
  try {
    if (userId && openPath && openPath !== pathOf(userId)) throw new Error('the person has changed')
    return await sqlite.transaction(SQLite.dbName, statements)
  } catch (error) {
    failed('失败:', error)
    throw error
  }
}

/** What is written at the same moment is kept in one go: a transaction costs far more than its rows. */
const write = async (more: Statement[], userId = getUserId()) => {
  if (gathering?.userId !== userId) {
    const statements: Statement[] = []
    gathering = { userId, statements, done: run(statements, userId) }
  }
  for (const statement of more) gathering.statements.push(statement)
  await gathering.done
}

/** The signed-in person's conversations and messages, in a file of their own on this device. */
export const SQLite = {
  dbName: 'velmora',
  dbPath: '',
  dbH5Path: '',
  database: null,

  /** Opens the file of whoever is signed in, 300 ms from now. */
  init() {
    const path = locate()
    void inTurn(() => wait(300).then(() => prepare(path)))
  },

  isOpenDB: () => sqlite.isOpen(SQLite.dbName, SQLite.dbPath),

  openDB(callback: (error?: unknown) => void) {
    const path = SQLite.dbPath
    inTurn(() => open(path)).then(() => callback(), callback)
  },

  closeDB() {
    void inTurn(close)
  },

  executeSQL: <T = Row>(sql: string, values: SqlValue[] = []) => run([{ sql, values }]) as Promise<T[]>,

  executeSQL1(sql: string, callback: (answer: unknown) => void) {
    settled.then(() => sqlite.execute(SQLite.dbName, sql)).then(callback, (error) => {
      failed('查询数据库失败:', error)
      callback(error)
    })
  },

  setCreateTB() {
    void inTurn(createTables).catch((error) => failed('失败:', error))
  },

  async setCreateChatList(owner: Owner, record: LocalMessage) {
    normalise(record)
    await run(conversation(owner, record), owner.userId)
    return true
  },

  async setCreateMessage(owner: Owner, record: LocalMessage) {
    const rows = await run(storing(owner, record), owner.userId)
    return isKept(record) ? rows : true
  },

  setUnsent: (messageUId: string, record: string) =>
    write([{ sql: 'INSERT OR REPLACE INTO tb_outgoing VALUES (?, ?)', values: [messageUId, record] }]),

  /** Stores all of them or none, in far less time than one by one. */
  async setCreateMessages(owner: Owner, records: LocalMessage[]) {
    if (records.length) await write(records.flatMap((record) => storing(owner, record)), owner.userId)
  },

  /** With all that was said in it, in one go: a message that comes meanwhile is deleted too, or begins it anew. */
  async deleteConversation(type: number, id: string) {
    const isGroup = type === ConversationType.GROUP
    const of = isGroup ? 'groupId = ?' : 'toId = ? AND type = ?'
    const values = isGroup ? [id] : [id, String(type)]
    await run([
      { sql: `DELETE FROM tb_chat WHERE ${of}`, values },
      type === ConversationType.SYSTEM
        ? { sql: 'DELETE FROM tb_system_message' }
        : { sql: `DELETE FROM tb_message WHERE ${of}${isGroup ? " AND type <> '1'" : ''}`, values },
    ])
  },

  async setCreateChatTalk({ groupName, groupAvatar, ...room }: ChatRoom) {
    const { userId, groupId } = room
    const row = { ...room, toId: groupId, talkId: groupId, toName: groupName, toAvatar: groupAvatar }
    await run([insertUnless('tb_chat', row, { userId, groupId })], userId)
    return true
  },

  setCreateChatSystemList: (owner: Owner, targetId: string) =>
    SQLite.executeSQL('INSERT INTO tb_system_message (userId, toId) VALUES (?, ?)', [owner.userId, targetId]),
}
