/** Why there is no picture: the person or the system refused, or no camera answers. */
export type CameraProblem = 'refused' | 'missing'

export interface Camera {
  stream: MediaStream
  hasFlash: boolean
  setFlash: (isOn: boolean) => Promise<void>
  close: () => void
}

/** The camera on the phone's back, or the one there is. Rejects where none can be used. */
export const openCamera = async (): Promise<Camera> => {
  // Browsers hide their cameras from pages of an unencrypted connection.
  if (!navigator.mediaDevices) throw new Error('no camera service')
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: false,
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  })
  const [track] = stream.getVideoTracks()
  // The flash isn't in the standard that the types follow.
  const abilities = track?.getCapabilities?.() as { torch?: boolean } | undefined
  return {
    stream,
    hasFlash: Boolean(abilities?.torch),
    setFlash: async (isOn) => track?.applyConstraints({ advanced: [{ torch: isOn } as MediaTrackConstraintSet] }),
    close: () => stream.getTracks().forEach((each) => each.stop()),
  }
}

export const cameraProblem = (error: unknown): CameraProblem =>
  error instanceof DOMException && error.name === 'NotAllowedError' ? 'refused' : 'missing'
