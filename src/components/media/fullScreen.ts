interface TurnableScreen {
  lock?: (orientation: string) => Promise<void>
}

/**
 * Plays a video over the whole screen, turned by that many degrees where the phone can turn it. Only a tap may do so;
 * refused, the video waits in its place with the browser's own button. iPhones give the whole screen to no page, but
 * by themselves to a video without `playsinline`.
 */
export const playOverAll = async (video: HTMLVideoElement, direction = 0) => {
  video.play().catch(() => {})
  try {
    await video.requestFullscreen?.()
    if (direction) await (screen.orientation as TurnableScreen).lock?.('landscape')
  } catch (error) {
    console.info('no full screen', error)
  }
}

export const leaveFullScreen = async () => {
  if (document.fullscreenElement) await document.exitFullscreen()
}
