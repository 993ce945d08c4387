/** An update package ends in an ECDSA P-256 signature over everything before it. */
const signatureLength = 64

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0))

/** Accepts the package only when its signature was made with the publisher's key. */
export const checkPackage = async (file: ArrayBuffer, publicKey: string) => {
  if (file.byteLength <= signatureLength) throw new Error('the package is incomplete')
  const key = await crypto.subtle.importKey(
    'spki',
    fromBase64(publicKey),
    { name: 'ECDSA', namedCurve: 'P-256' },
    false,
    ['verify'],
  )
  const end = file.byteLength - signatureLength
  const isGenuine = await crypto.subtle.verify(
    { name: 'ECDSA', hash: 'SHA-256' },
    key,
    file.slice(end),
    file.slice(0, end),
  )
  if (!isGenuine) throw new Error('the package is not signed by its publisher')
}

/** Checks a downloaded package and puts it in place. In a browser the pages are the server's: a restart loads them. */
export const installPackage = async (path: string, publicKey: string) => {
  const file = await (await fetch(path)).arrayBuffer()
  await checkPackage(file, publicKey)
}

/** The phone's own shop takes its addresses over. A new window would need a tap, and the person has answered before. */
export const openInstaller = (address: string) => location.assign(address)

export const restart = () => location.reload()

/** Starts the app anew on this page alone. */
export const restartAt = (address: string) => location.replace(address)
