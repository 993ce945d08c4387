import { createApp } from 'vue'

export interface ShareRequest {
  provider: 'weixin' | 'qq'
  /** A chat, or the person's own timeline. */
  scene: 'session' | 'timeline'
  kind: 'web' | 'image'
  href: string
  title: string
  summary: string
  imageUrl: string
  /** Opens in WeChat in place of the web page, where WeChat knows it. */
  miniProgram?: { id: string; path: string; type: number; webUrl: string }
}

/**
 * Hands a card to WeChat or QQ. Only a phone has these apps; here the card is shown as it would go out,
 * and the person says how it ends. Rejects when the card was not shared.
 */
export const share = async (request: ShareRequest) => {
  if (import.meta.env.VITE_ENVIRONMENT === 'build') throw new Error('no app to share with')
  const { default: ShareSheet } = await import('./local/ShareSheet.vue')
  await new Promise<void>((resolve, reject) => {
    const host = document.createElement('div')
    const sheet = createApp(ShareSheet, {
      request,
      onDone: (isShared: boolean) => {
        sheet.unmount()
        host.remove()
        if (isShared) resolve()
        else reject(new Error('not shared'))
      },
    })
    document.querySelector('.phone')?.append(host)
    sheet.mount(host)
  })
}

interface WeixinSdk {
  config: (options: object) => void
  ready: (run: () => void) => void
  onMenuShareAppMessage: (data: object) => void
  onMenuShareTimeline: (data: object) => void
}

/** What WeChat's own browser offers a page that carries its script. */
export const getWeixinSdk = () => (window as { wx?: WeixinSdk }).wx
