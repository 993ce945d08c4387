import { isInstalled, launchApp, type OutsideApp } from '@/platform/apps'
import { getSystemInfo } from '@/platform/device'
import { showModal } from '@/runtime'
import { table } from '@/runtime/table'
import { go } from './navigation'
import { getDomain } from './utils/links'

interface SchemeRow extends OutsideApp {
  name: string
  /** The last two labels of the app's own web addresses. */
  domain: string
}

const rows: SchemeRow[] = [
  { name: 'App Store', pname: '', action: 'itms-apps://', domain: '' },
  { name: '支付宝', pname: 'com.eg.android.AlipayGphone', action: 'alipay://', domain: 'alipay.com' },
  { name: '淘宝', pname: 'com.taobao.taobao', action: 'taobao://', domain: 'taobao.com' },
  { name: '天猫', pname: 'com.taobao.taobao', action: 'taobao://', domain: 'tmall.com' },
  { name: 'QQ', pname: 'com.tencent.mobileqq', action: 'mqq://', domain: 'qq.com' },
  { name: '微信', pname: 'com.tencent.mm', action: 'weixin://', domain: 'wechat.com' },
  { name: '京东', pname: 'com.jingdong.app.mall', action: 'openApp.jdMobile://', domain: 'jd.com' },
  { name: '新浪微博', pname: 'com.sina.weibo', action: 'sinaweibo://', domain: 'weibo.com' },
  { name: '优酷', pname: 'com.youku.phone', action: 'youku://', domain: 'youku.com' },
  { name: '抖音', pname: 'com.ss.android.ugc.aweme', action: 'snssdk1128://', domain: 'douyin.com' },
  { name: '手机百度', pname: 'com.baidu.searchbox', action: 'baiduboxapp://', domain: 'baidu.com' },
  { name: '今日头条', pname: 'com.ss.android.article.news', action: 'snssdk141://', domain: 'toutiao.com' },
  { name: '美团', pname: 'com.sankuai.meituan', action: 'i**://', domain: 'meituan.com' },
]

/** Apps that open addresses of their own web sites. */
export const URLscheme = {
  rows,
  getURLscheme: (domain: string) => (domain ? rows.find((row) => row.domain === domain) : undefined),
  isExist: (app: OutsideApp) => isInstalled(app),
}

const openInPage = (link: string) =>
  go.navigateTo('/pages/webview/index', `url=${encodeURIComponent(link)}&type=link`)

/** How each app wants to be told what to open, on Android. */
const appAddresses = table<(scheme: string, bareLink: string) => string>({
  淘宝: (scheme, bareLink) => scheme + bareLink,
  京东: (scheme, bareLink) => {
    const params = { category: 'jump', des: 'getCoupon', url: bareLink, sourceType: 'PCUBE_CHANNEL' }
    return `${scheme}virtual?params=${encodeURIComponent(JSON.stringify(params))}`
  },
  抖音: (scheme, bareLink) => `${scheme}aweme/detail/${bareLink.split('/')[3] ?? ''}`,
})

/** Opens an outside link: in the app it belongs to, where that is installed, else in a page of ours. */
export const goWebSiteLinkUrl = async ({ link }: { link: string }) => {
  const row = URLscheme.getURLscheme(getDomain(link))
  const appAddress = row && appAddresses[row.name]
  // A script's address can name any domain too; the page refuses it.
  const isWeb = /^https?:\/\//i.test(link)
  if (!isWeb || !row || !appAddress || !URLscheme.isExist(row)) return openInPage(link)
  if (getSystemInfo().platform === 'ios') {
    return launchApp(link).catch(async (error: Error) => {
      await showModal({ content: `Open system default browser failed: ${error.message}`, showCancel: false })
    })
  }
  return launchApp(appAddress(row.action, link.replace(/^https?:\/\//i, ''))).catch(() => openInPage(link))
}
