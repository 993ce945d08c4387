import { onScopeDispose, ref } from 'vue'
import { reportFault } from '@/common/faults'
import { startRecording, type Recording } from '@/platform/audio'
import type { LocalFile } from '@/platform/files'
import { showToast, useTimers } from '@/runtime'

const atRest = '按住 说话'

/** Units of 1/750 of the phone's width. */
const units = (px: number) => (px * 750) / Math.min(innerWidth, 480)

/** Speaking while a button is held; sliding up drops what was said. */
export const useRecording = (
  getShortest: () => number,
  onRecorded: (file: LocalFile, seconds: number) => unknown,
  onStart: () => void,
) => {
  const recording = ref(false)
  const voiceTitle = ref(atRest)
  const voiceIconText = ref('')
  const timers = useTimers()
  let running: Promise<Recording> | undefined
  let canSend = false
  /** When the microphone was ready; 0 before. */
  let began = 0
  let startHeight = 0

  const hide = () => {
    recording.value = false
  }

  const startVoice = async ({ clientY }: PointerEvent) => {
    if (running || recording.value) return
    onStart()
    recording.value = canSend = true
    voiceIconText.value = '正在录音...'
    began = 0
    startHeight = clientY
    const own = (running = startRecording())
    try {
      await own
      // The finger may have been lifted before the microphone was ready.
      if (running !== own) return
      voiceTitle.value = '松开 结束'
      began = Date.now()
    } catch (error) {
      if (running === own) running = undefined
      voiceTitle.value = atRest
      hide()
      reportFault(error)
      void showToast('无法录音,请检查麦克风权限')
    }
  }

  const moveVoice = ({ clientY }: PointerEvent) => {
    if (!running) return
    const up = units(startHeight - clientY)
    if (up > 120) {
      canSend = false
      voiceIconText.value = '松开手指 取消发送 '
    } else if (up > 60) {
      canSend = true
      voiceIconText.value = '手指上滑 取消发送 '
    } else voiceIconText.value = '正在录音... '
  }

  const endVoice = async () => {
    const own = running
    if (!own) return
    running = undefined
    voiceTitle.value = atRest
    const seconds = Math.floor((began && Date.now() - began) / 1000) + 1
    const isSent = canSend
    const stopped = own.then(({ stop }) => stop()).catch(() => undefined)
    // The browser may still be asking for the microphone: there is nothing to wait for.
    const file = began ? await stopped : undefined
    if (isSent && (!began || seconds <= getShortest())) {
      voiceIconText.value = '说话时间过短'
      timers.after(200, hide)
      return
    }
    hide()
    if (file && isSent) await onRecorded(file, seconds)
  }

  const cancelVoice = () => {
    canSend = false
    void endVoice()
  }
  // A closed page must not go on listening.
  onScopeDispose(cancelVoice)

  return { recording, voiceTitle, voiceIconText, startVoice, moveVoice, endVoice, cancelVoice }
}
