import { configApi } from '@/api/configApi'
import { forwardApi } from '@/api/forwardApi'
import { env } from '@/common/config'
import { setUserAvatar } from '@/common/utils'
import { isInstalled } from '@/platform/apps'
import { getWeixinSdk, share, type ShareRequest } from '@/platform/share'
import { showModal, showToast } from '@/runtime'
import { table } from '@/runtime/table'

/** What is shared: a party, a person, a community … or, of type "forward", a picture. */
export interface ShareLinkInfo {
  link: string
  title?: string
  summary?: string
  image: string
  id: string
  type: string
}

const channels = table<Pick<ShareRequest, 'provider' | 'scene'>>({
  'wx-friend': { provider: 'weixin', scene: 'session' },
  'wx-pyq': { provider: 'weixin', scene: 'timeline' },
  'qq-friend': { provider: 'qq', scene: 'session' },
  'qq-zone': { provider: 'qq', scene: 'timeline' },
})

const clients = {
  weixin: { name: '微信', pname: 'com.tencent.mm', action: 'weixin://' },
  qq: { name: 'QQ', pname: 'com.tencent.mobileqq', action: 'mqq://' },
}

/** How the mini-program names each kind and its id. */
const miniTypes = table<[type: string, id: string]>({
  party: ['party', 'partyId'],
  'party-session': ['partySession', 'sessionId'],
  party_Wish: ['partyWish', 'groupId'],
  dynamic: ['dynamic', 'dynamicId'],
  userHome: ['userHome', 'userId'],
  community: ['community', 'communityId'],
  site: ['site', 'siteId'],
})

const miniPath = ({ type, id }: ShareLinkInfo) => {
  const [name, key] = miniTypes[type] ?? []
  return `/pages/index/index${name ? `?source=share&type=${name}&${key}=${id}` : ''}`
}

/** Shares a card through one of the four channels, and counts it once that went well. */
export const getShare = async (channel: string, card: ShareLinkInfo) => {
  const target = channels[channel]
  if (!target) return
  const { provider } = target
  const isWeixin = provider === 'weixin'
  try {
    await share({
      ...target,
      kind: isWeixin && card.type !== 'forward' ? 'web' : 'image',
      href: card.link,
      title: card.title || 'Velmora',
      summary: card.summary || '不开心?来Velmora!',
      imageUrl: card.image,
      miniProgram: isWeixin
        ? { id: env.miniProgramId, path: miniPath(card), type: 0, webUrl: card.link }
        : undefined,
    })
  } catch {
    const { name, ...client } = clients[provider]
    if (isInstalled(client)) void showToast('分享失败')
    else void showModal({ content: `未安装${name}客户端或版本过低`, showCancel: false })
    return
  }
  await showToast('分享成功')
  setTimeout(() => void setShareForward(card), isWeixin ? 10 : 0)
}

const counters = table<(body: { id: string }) => Promise<unknown>>({
  party: forwardApi.setPartyForward,
  userHome: forwardApi.setUserForward,
  dynamic: forwardApi.setDynamicForward,
  party_Wish: forwardApi.setWishForward,
})

/** Counts a share at the backend, for the kinds that it counts. */
export const setShareForward = async ({ type, id }: Pick<ShareLinkInfo, 'type' | 'id'>) => {
  try {
    await counters[type]?.({ id })
  } catch {
    // The person has been told, and the share itself went well.
  }
}

/** Inside WeChat's own browser: what its menu shares of this page. */
export const getWeixinConfig = async (
  { title, desc, link, imgUrl }: { title: string; desc: string; link: string; imgUrl: string },
  url: string,
) => {
  const sdk = getWeixinSdk()
  if (!sdk) return
  const { appId, timestamp, nonceStr, signature } = await configApi.getWeixinConfig({
    url: encodeURIComponent(location.href),
  })
  const jsApiList = ['onMenuShareAppMessage', 'onMenuShareTimeline']
  sdk.config({ debug: false, appId, timestamp, nonceStr, signature, url, jsApiList })
  sdk.ready(() => {
    const data = { title, desc, link, imgUrl: setUserAvatar(imgUrl) }
    sdk.onMenuShareAppMessage(data)
    sdk.onMenuShareTimeline(data)
  })
}
