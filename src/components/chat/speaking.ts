import { reportFault } from '@/common/faults'
import { rong } from '@/common/im'
import { sendTo, type Addressee } from '@/common/outgoing'
import { readDataUrl, releaseFile, type LocalFile } from '@/platform/files'
import { pickImages, writeJpeg, writeThumbnail } from '@/platform/images'
import { showToast } from '@/runtime'

const { MessageType } = rong.RongIMLib

/** In bytes: phones make photos that take minutes on a slow line, and may be more than a chat takes. */
const LARGE = 3 * 1024 ** 2

const contentOf = (fields: object) => ({ content: '', imageUri: '', remoteUrl: '', duration: 0, type: '', ...fields })

/** A file's content; its path is dead afterwards. */
const take = (path: string) => readDataUrl(path).finally(() => releaseFile(path))

/** Sends what a person says in one conversation. What is refused stays in the chat, and the person is told. */
export const useSpeaking = (getTo: () => Addressee, voiceType: 'mp3' | 'aac' = 'mp3') => {
  const attempt = async (work: () => Promise<unknown>) => {
    try {
      await work()
    } catch (error) {
      reportFault(error)
      void showToast('发送失败')
    }
  }

  const sendText = (text: string) => {
    const to = getTo()
    return attempt(() => sendTo(to, { messageType: MessageType.TEXT, content: contentOf({ content: text }) }))
  }

  const sendVoice = ({ path }: LocalFile, duration: number) => {
    const to = getTo()
    return attempt(async () => {
      const file = await take(path)
      await sendTo(to, { messageType: MessageType.VOICE, content: contentOf({ duration, type: voiceType }) }, file)
    })
  }

  const sendPicture = async ({ path, size, type }: LocalFile, to: Addressee) => {
    const thumbnail = (await take(await writeThumbnail(path))).replace(/^.*base64,/, '')
    // A moving picture would stand still.
    const isShrunk = size > LARGE && type !== 'image/gif'
    const sent = isShrunk ? await writeJpeg({ path, quality: 80 }) : path
    if (isShrunk) releaseFile(path)
    const file = await take(sent)
    void attempt(() => sendTo(to, { messageType: MessageType.IMAGE, content: contentOf({ content: thumbnail }) }, file))
  }

  /** They stand in the order in which they were chosen; each goes out as soon as it is uploaded. */
  const sendPictures = async (source: 'album' | 'camera', onPicked: () => void) => {
    const to = getTo()
    const picked = await pickImages({ source, count: 9 })
    if (picked.length) onPicked()
    for (const file of picked) await attempt(() => sendPicture(file, to))
  }

  return { sendText, sendVoice, sendPictures }
}
