import { ref, shallowRef, type Ref } from 'vue'
import { cameraProblem, openCamera, type Camera, type CameraProblem } from '@/platform/camera'
import { showToast } from '@/runtime'
import { loadReader, type Code } from './codes'

interface Options {
  video: Readonly<Ref<HTMLVideoElement | null>>
  /** Of the codes that are looked for. */
  kinds: () => number[]
  found: (code: Code) => void
  failed: () => void
}

const rest = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** Looks for codes in what the camera sees. */
export const useScanner = ({ video, kinds, found, failed }: Options) => {
  const camera = shallowRef<Camera>()
  const problem = ref<CameraProblem | 'offline'>()
  const isFlashOn = ref(false)

  /** Each start and stop ends what an earlier start still has under way. */
  let run = 0

  const stop = () => {
    run += 1
    isFlashOn.value = false
    camera.value?.close()
    camera.value = undefined
  }

  /** The code answered last counts again once it has been out of sight for a second. */
  let answered = { text: '', seen: 0 }

  const isNew = (code: Code | undefined): code is Code => {
    const now = Date.now()
    if (code && code.text !== answered.text) return true
    if (code) answered.seen = now
    else if (now - answered.seen > 1000) answered.text = ''
    return false
  }

  const start = async () => {
    stop()
    const own = run
    const loading = loadReader(kinds())
    // Its failure is told below, even when the camera fails first.
    loading.catch(() => {})
    problem.value = undefined
    let opened: Camera
    try {
      opened = await openCamera()
    } catch (error) {
      if (own === run) problem.value = cameraProblem(error)
      return
    }
    if (own !== run || !video.value) return opened.close()
    camera.value = opened
    // Unplugged, or no longer allowed: asking again tells which.
    opened.stream.getVideoTracks().forEach((track) => (track.onended = () => void start()))
    video.value.srcObject = opened.stream
    // A picture that is replaced at once ends its play with an error; the loop sees for itself what there is.
    video.value.play().catch(() => {})
    const read = await loading.catch(() => undefined)
    if (own !== run) return
    if (!read) {
      stop()
      problem.value = 'offline'
      return
    }
    while (own === run) {
      if (video.value && video.value.readyState >= video.value.HAVE_CURRENT_DATA) {
        try {
          const code = await read(video.value)
          if (own !== run) return
          if (isNew(code)) {
            answered = { text: code.text, seen: Date.now() }
            return found(code)
          }
        } catch {
          if (own === run) failed()
          await rest(1000)
        }
      }
      await rest(120)
    }
  }

  const resume = () => {
    // What was answered before the pause is most likely still in sight.
    answered.seen = Date.now()
    void start()
  }

  const setFlash = async () => {
    const isOn = !isFlashOn.value
    try {
      await camera.value?.setFlash(isOn)
      isFlashOn.value = isOn
    } catch {
      void showToast('无法打开闪光灯')
    }
  }

  return { camera, problem, isFlashOn, setFlash, start, resume, stop }
}
