import { keepFile, temporaryName, type LocalFile } from './files'

// Plays everywhere; the other is for browsers that can't write it.
const formats = ['audio/mp4', 'audio/webm']

export interface Recording {
  /** Ends it and gives the file; nothing where no sound came. */
  stop: () => Promise<LocalFile | undefined>
}

/** Records from the microphone. Rejects where it is refused or missing. */
export const startRecording = async (): Promise<Recording> => {
  // Browsers hide their microphones from pages of an unencrypted connection.
  if (!navigator.mediaDevices) throw new Error('no microphone service')
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const release = () => stream.getTracks().forEach((track) => track.stop())
  try {
    const mimeType = formats.find((format) => MediaRecorder.isTypeSupported(format))
    const recorder = new MediaRecorder(stream, { mimeType })
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    const ended = new Promise<void>((resolve) => {
      recorder.onstop = recorder.onerror = () => resolve()
    })
    recorder.start()
    return {
      stop: async () => {
        if (recorder.state !== 'inactive') recorder.stop()
        await ended
        release()
        const type = recorder.mimeType.split(';')[0]!
        const content = new Blob(parts, { type })
        return content.size ? keepFile(new File([content], temporaryName(type.split('/')[1]!), { type })) : undefined
      },
    }
  } catch (error) {
    release()
    throw error
  }
}

/** Plays one sound at a time; `onEnd` hears of each end: stopped, over or broken. */
export const createPlayer = (onEnd: () => void) => {
  let audio: HTMLAudioElement | undefined
  const stop = () => {
    if (!audio) return
    audio.onended = audio.onerror = null
    audio.pause()
    audio.removeAttribute('src')
    audio = undefined
    onEnd()
  }
  return {
    isPlaying: () => !!audio,
    stop,
    play(url: string) {
      stop()
      audio = new Audio(url)
      audio.onended = audio.onerror = stop
      audio.play().catch(stop)
    },
  }
}
