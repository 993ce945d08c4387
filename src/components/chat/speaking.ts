import type { OutgoingMessage } from '@contracts/chat'
import { reportFault } from '@/common/faults'
import { File, rong } from '@/common/im'
import { sendTo, type Addressee } from '@/common/outgoing'
import { getName } from '@/common/pickers'
import { readDataUrl, releaseFile, type LocalFile } from '@/platform/files'
import { compressPicture, pickImages } from '@/platform/images'
import { newId } from '@/platform/socket'
import { showToast } from '@/runtime'

const { FileType, MessageType } = rong.RongIMLib

const contentOf = (fields: object) => ({ content: '', imageUri: '', remoteUrl: '', duration: 0, type: '', ...fields })

/** Sends what a person says in one conversation. Each call resolves with whether it went out; a failure has told the person. */
export const useSpeaking = (getTo: () => Addressee, voiceType: 'mp3' | 'aac' = 'mp3') => {
  /** Texts whose answer did not come, with the id they had: the service may have taken them. */
  const unanswered = new Map<string, string>()

  const attempt = async (work: () => Promise<unknown>) => {
    try {
      await work()
      return true
    } catch (error) {
      if (error) reportFault(error)
      void showToast('发送失败')
      return false
    }
  }

  const send = (message: Omit<OutgoingMessage, 'type' | 'targetId'>, to = getTo()) => sendTo(to, message)

  const sendText = (text: string) => {
    const to = getTo()
    const key = `${to.id} ${text}`
    const messageUId = unanswered.get(key) ?? newId()
    unanswered.delete(key)
    return attempt(async () => {
      try {
        await send({ messageType: MessageType.TEXT, content: contentOf({ content: text }), messageUId }, to)
      } catch (error) {
        unanswered.set(key, messageUId)
        throw error
      }
    })
  }

  const upload = async (path: string, type: number) => {
    const { downloadUrl } = await File.upload({ path, name: getName() }, type)
    return downloadUrl
  }

  const sendVoice = ({ path }: LocalFile, duration: number) => {
    const to = getTo()
    return attempt(async () => {
      const url = await upload(path, FileType.AUDIO).finally(() => releaseFile(path))
      await send({ messageType: MessageType.VOICE, content: contentOf({ content: url, remoteUrl: url, duration, type: voiceType }) }, to)
    })
  }

  const sendPicture = async ({ path }: LocalFile, to: Addressee) => {
    const small = await compressPicture({ path, quality: 30, width: 200 })
    const thumbnail = (await readDataUrl(small.path).finally(() => releaseFile(small.path))).replace(/^.*base64,/, '')
    const imageUri = await upload(path, FileType.IMAGE).finally(() => releaseFile(path))
    await send({ messageType: MessageType.IMAGE, content: contentOf({ content: thumbnail, imageUri }) }, to)
  }

  /** Each goes out as soon as it is uploaded. */
  const sendPictures = async (source: 'album' | 'camera', onPicked: () => void) => {
    const to = getTo()
    const picked = await pickImages({ source, count: 9 })
    if (picked.length) onPicked()
    await Promise.all(picked.map((file) => attempt(() => sendPicture(file, to))))
  }

  return { sendText, sendVoice, sendPictures }
}
