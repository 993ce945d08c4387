interface PhoneVideo extends HTMLVideoElement {
  webkitEnterFullscreen?: () => void
}

interface TurnableScreen {
  lock?: (orientation: string) => Promise<void>
}

/**
 * Shows a video over the whole screen, turned by that many degrees where the phone can turn it. A
 * browser that refuses leaves the video in its place.
 */
export const enterFullScreen = async (video: HTMLVideoElement, direction = 0) => {
  try {
    if (video.requestFullscreen) await video.requestFullscreen()
    else (video as PhoneVideo).webkitEnterFullscreen?.()
    if (direction) await (screen.orientation as TurnableScreen).lock?.('landscape')
  } catch (error) {
    console.info('no full screen', error)
  }
}

export const leaveFullScreen = async () => {
  if (document.fullscreenElement) await document.exitFullscreen()
}
