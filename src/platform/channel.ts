/** Speaks to the app's other windows. Where the browser keeps nothing for this page, it knows of none. */
export const openChannel = (name: string): Pick<BroadcastChannel, 'onmessage' | 'postMessage'> => {
  try {
    return new BroadcastChannel(name)
  } catch {
    return { onmessage: null, postMessage() {} }
  }
}
