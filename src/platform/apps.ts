/** An app beside ours: its Android package, and the scheme of the addresses it opens. */
export interface OutsideApp {
  pname: string
  action: string
}

/** A browser never learns what is installed; where the local server plays these two, they count as there. */
const played = import.meta.env.VITE_ENVIRONMENT === 'build' ? [] : ['com.tencent.mm', 'com.tencent.mobileqq']

export const isInstalled = ({ pname }: OutsideApp) => played.includes(pname)

/** Hands an address to the app that claims it. Rejects when none takes over. */
export const launchApp = (address: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const done = () => {
      if (document.visibilityState === 'visible') return
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', done)
      resolve()
    }
    const timer = setTimeout(() => {
      document.removeEventListener('visibilitychange', done)
      reject(new Error('no app opens this address'))
    }, 1500)
    document.addEventListener('visibilitychange', done)
    location.assign(address)
  })
