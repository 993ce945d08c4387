import { configApi } from '@/api/configApi'
import { noteTime } from '@/common/clock'
import { env, isLocal } from '@/common/config'
import { hasAgreed, onceAgreed } from '@/common/consent'
import { rong } from '@/common/im'
import { rongIM } from '@/common/incoming'
import { getResetLocation } from '@/common/location'
import { go, showModal } from '@/common/navigation'
import { getuniPush } from '@/common/push'
import { abandonedForm, dropForm, isPartyForm, partyForms } from '@/common/recovery'
import { getUserId, getUserInfo, system } from '@/common/session'
import { SQLite } from '@/common/sqlite'
import { readUrl } from '@/common/url'
import { isNil } from '@/common/utils'
import { watchWindows } from '@/common/windows'
import { resumePayments } from '@/components/pay/outside'
import { loadCrashTool, type CrashTool } from '@/platform/crash'
import {
  closeSplash,
  getNetworkType,
  getSystemInfo,
  onNetworkStatusChange,
  setIconBadge,
} from '@/platform/device'
import { downloadFile, releaseFile } from '@/platform/files'
import { installPackage, openInstaller, restart } from '@/platform/installer'
import { getClientId } from '@/platform/push'
import { socket } from '@/platform/socket'
import { storage } from '@/platform/storage'
import { bus, frontPage, getPages, hideLoading, onMiddleButtonTap, showLoading, showToast, watchRenewal } from '@/runtime'
import { dropHalfOpenLogin } from '@/store/signIn'
import { state } from '@/store/state'

const after = (milliseconds: number, run: () => unknown) => void setTimeout(run, milliseconds)
/** A dialog declined or a call refused, which has told the person already. */
const declined = () => {}

/** While the work goes on, further calls do nothing: nobody wants the same question twice. */
const once = (work: () => Promise<unknown>) => {
  let isRunning = false
  return async () => {
    if (isRunning) return
    isRunning = true
    await work().finally(() => (isRunning = false))
  }
}

/** Some fields tell of their text only when they are left. A form keeps what it knows when its window closes. */
const leaveFieldInTime = () =>
  addEventListener('pagehide', () => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  })

export const launch = () => {
  leaveFieldInTime()
  // Somebody may be looking while time goes on.
  setInterval(noteTime, 60_000)
  watchWindows()
  watchRenewal()
  watchNetwork()
  setTabBarBadge()
  onMiddleButtonTap(() => void go.navigateTo('/components/tabBarPopUp/tabBar'))
  closeSplash()
  bus.on('setTabBarBadgeInfo', setTabBarBadge)
  dropHalfOpenLogin()
  after(1000, fetchConfigParams)
  resumeSession()
  resumePayments()
  describeTerminal()
  onceAgreed(collectTerminal)
  after(1000, offerRecovery)
  // Whoever is signed in has asked to be told of what concerns them.
  after(500, () => (getUserId() ? getuniPush() : onceAgreed(getuniPush)))
  // The local server's text messages come to everybody, as to a phone.
  if (isLocal) socket.open(env.imUrl)
  bus.on<{ init?: string } | undefined>('global_pageIMInfo', (event) => {
    if (event?.init === 'IM') after(10, rongIM)
  })
  bus.on<{ init?: string } | undefined>('global_pageUNIPushInfo', (event) => {
    if (event?.init !== 'uniPush') return
    collectTerminal()
    getuniPush()
  })
}

/** Each time the app comes to the front. */
export const appShown = () => {
  noteTime()
  setIconBadge(0)
  after(1000, checkVersion)
}

const setTabBarBadge = () => after(200, () => rong.setTabBarBadge())

const tellOffline = once(async () => {
  if (getNetworkType() === 'none') await showModal({ title: '网络断开,请检查网络', showCancel: false }).catch(declined)
})

const watchNetwork = () =>
  onNetworkStatusChange((isConnected) => {
    if (!isConnected) after(2000, tellOffline)
  })

const fetchConfigParams = async () => {
  try {
    storage.set('configParams', await configApi.getConfigParams({ custom: { silent: true } }))
  } catch {
    // Readers ask for them again when none are stored.
    storage.remove('configParams')
  }
}

const resumeSession = () => {
  rongIM()
  const user = getUserInfo()
  if (!user) return
  state.userInfo = user
  SQLite.init()
}

const readClientId = () => {
  const clientId = getClientId()
  system['TERMINAL-IMEI'] = clientId
  rong.clientid = clientId
  return clientId
}

const describeTerminal = () => {
  const { platform, version } = getSystemInfo()
  system.TERMINAL = platform
  system['TERMINAL-VERSION'] = version
  system['APP-VERSION'] = env.appVersion
}

/** Which phone this is, and where. */
const collectTerminal = () => {
  if (isNil(readClientId())) awaitClientId()
  getResetLocation().catch((error: unknown) => console.info('no position', error instanceof Error ? error.message : ''))
}

/** The push service can need some seconds before it knows its id. */
const awaitClientId = () => {
  let count = 0
  const timer = setInterval(() => {
    count += 1
    const known: string | null | undefined = system['TERMINAL-IMEI']
    if (count < 20 && (known === undefined || known === null || known === 'null')) readClientId()
    else clearInterval(timer)
  }, 1000)
}

const offerRecovery = async () => {
  // A form that a reload has brought back goes on by itself.
  if (getPages().some(isPartyForm)) return
  const draft = await abandonedForm()
  if (!draft) return
  try {
    await showModal({
      title: '检测到异常退出,要恢复之前编辑的内容,请点击恢复',
      cancelText: '不要了',
      confirmText: '恢复',
    })
  } catch (reason) {
    // Closed by a change of pages, the question comes again at the next launch.
    if (reason !== 'unanswered') dropForm()
    return
  }
  const form = partyForms[draft.type]
  if (form) void go.navigateTo(form, draft.query)
}

const checkVersion = once(async () => {
  const version = await configApi.getCheckVersion({ custom: { silent: true } }).catch(declined)
  if (version?.state !== 'forced-update' && version?.state !== 'need-update') return
  try {
    await showModal({
      title: `V${version.version}版本更新啦`,
      content: '为了提升您的使用体验,我们准备了最新版本的Velmora,更新体验一下吧',
      confirmText: '立即更新',
      cancelText: '以后再说',
      showCancel: version.state === 'need-update',
    })
  } catch (reason) {
    // A page that opened meanwhile has taken the place of the question.
    if (reason === 'unanswered') after(1000, checkVersion)
    return
  }
  if (!isTrusted(version.downloadUrl)) {
    void showToast('安装更新失败')
  } else if (version.updateType === 'full' && getSystemInfo().osName === 'iOS') {
    openInstaller(version.downloadUrl)
  } else {
    await new Promise((resolve) => setTimeout(resolve, 300))
    await update(version.downloadUrl)
  }
})

/** Updates come over an encrypted connection only; the local server is on this machine. */
const isTrusted = (address: string) => {
  const url = readUrl(address, location.href)
  return url?.protocol === 'https:' || (isLocal && url?.origin === location.origin)
}

const update = async (address: string) => {
  showLoading({ title: '下载更新文件\n请稍候' })
  const file = await downloadFile({ url: address }).catch(() => undefined)
  if (file?.status !== 200) {
    hideLoading()
    return showToast('下载更新文件失败')
  }
  showLoading({ title: '安装更新文件\n请稍候' })
  try {
    await installPackage(file.path, env.updateKey)
    hideLoading()
    after(300, restart)
  } catch {
    hideLoading()
    void showToast('安装更新失败')
  } finally {
    releaseFile(file.path)
  }
}

let crashTool: CrashTool | undefined

/** Errors that nothing caught. */
export const onError = (error: unknown) => {
  if (!hasAgreed()) return
  const { message, stack } = error instanceof Error ? error : { message: String(error), stack: '' }
  crashTool ??= loadCrashTool('CL-CrashTool')
  crashTool?.setUserID(getUserId() || 'noLogin')
  crashTool?.sendReportException(JSON.stringify({ message, stack, route: frontPage.value?.route ?? '' }))
}
