/*
 * Lets a person into a talk group's chat, once the group is known to exist and not to be
 * disbanded.
 */
import { messageApi } from '@/api/messageApi'
import { joinGroup } from '../chat/chat'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { text } from '../values'

/** A wish's card leads into its chat room. */
export const wish: Family = (core) => {
  core.api.on(messageApi.setTalkJoin, ({ userId, body }) => {
    const groupId = text(body.id)
    // A group of another type is refused like a missing one.
    const room = core.db.one<{ state: string }>(
      "select state from chatGroup where groupId = ? and type = 'talk-group'", groupId) ?? refuse('群聊不存在')
    if (room.state === '-2') refuse('该群组已解散')
    joinGroup(core, groupId, userId)
  })
}
