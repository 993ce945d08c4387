/*
 * Prepares the chat's tables and answers the requests for a person's groups, while the sockets and
 * files are left to openLines and openFiles. Those two share one map of tokens made here, so what
 * a socket hands out can be known to the file routes. The schema comes first because the queries
 * registered after it name these tables. A local route passes push notices to sendPush, and
 * seedChats is registered last.
 */
import { messageApi } from '@/api/messageApi'
import { userApi } from '@/api/userApi'
import type { Family } from '../core'
import { paged, record, text } from '../values'
import { sendPush, type Group } from './chat'
import { openFiles } from './files'
import { openLines } from './lines'
import { seedChats } from './seed'

/** The chat service: messages between people and in groups, on every device of theirs. */
export const chat: Family = (core) => {
  const { api, db, local, seed } = core
  db.schema(`
    create table if not exists chatMessage (
      messageUId text primary key, senderUserId text, messageType text, content text, sentTime integer
    );
    create index if not exists chatMessageTime on chatMessage (sentTime);
    create table if not exists chatCopy (
      id integer primary key, userId text, type integer, targetId text, messageUId text,
      isUnread integer, isListed integer
    );
    create index if not exists chatCopyOf on chatCopy (userId, type, targetId);
    create index if not exists chatCopyMessage on chatCopy (messageUId);
    create table if not exists chatDevice (clientId text, userId text, primary key (clientId, userId));
    create index if not exists chatDeviceOf on chatDevice (userId);
    create table if not exists chatWaiting (clientId text, copyId integer, primary key (clientId, copyId));
    create table if not exists chatGroup (
      groupId text primary key, name text, groupAvatar text, userId text, type text,
      partyId text, communityId text, state text
    );
    create table if not exists chatMember (groupId text, userId text, primary key (groupId, userId));
    create table if not exists chatFile (hash text primary key, name text, type text, data blob);
  `)
  // A 'file-token' request on a socket enters its tokens here, one of them with the random place
  // that begins the file's path. The map lives in memory, so a restart forgets them.
  const fileTokens = new Map<string, string>()
  openLines(core, fileTokens)
  openFiles(core, fileTokens)

  const groupRow = ({ groupId, name, groupAvatar }: Group) => ({ groupId, name, groupAvatar })
  // `which` becomes part of the SQL as it stands, so it must be a condition written in the code,
  // never text from a request. The default '1' holds for every row.
  const groupsOf = (userId: string, which = '1') => db.all<Group>(`select chatGroup.* from chatGroup
    join chatMember using (groupId) where chatMember.userId = ? and state <> '-2' and ${which} order by groupId desc`, userId)
  /** One's own, whoever the request names. */
  api.on(userApi.getGroupList, ({ userId, body }) => paged(body, groupsOf(userId), groupRow))
  // The group's own userId divides the two lists: the person it names finds the group here, other
  // members find it in getTalkJoinList.
  api.on(messageApi.getTalkCreateList, ({ userId, body }) =>
    paged(body, groupsOf(userId, 'chatGroup.userId = chatMember.userId'), groupRow))
  api.on(messageApi.getTalkJoinList, ({ userId, body }) =>
    paged(body, groupsOf(userId, 'chatGroup.userId <> chatMember.userId'), groupRow))

  // Any kind other than 'click' is sent as 'receive', a missing one too.
  local.post('/local/push', ({ body }) => {
    const { targetType, action, targetId, extra } = record(body.payload)
    const payload = { targetType: text(targetType), action: text(action), targetId: text(targetId), extra: text(extra) }
    sendPush(core, text(body.userId), payload, body.kind === 'click' ? 'click' : 'receive')
  })

  seed(() => seedChats(core))
}
