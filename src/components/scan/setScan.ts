import { go, showModal } from '@/common/navigation'
import { getCamera, goSetting, isValidJSON } from '@/common/utils'
import { granted } from '@/platform/permissions'
import { bus, frontPage } from '@/runtime'
import { getConfigParams } from '@/store/state'
import { destinationOf, type ScanKind } from './destination'

/** What the scanner answers: an error or a result, the other is empty. */
export type ScanAnswer = [error: ScanFailure | '', result: ScanResult | '']

export interface ScanFailure {
  isFailure: true
  errMsg: 'scanCode:fail'
}

export interface ScanResult {
  isResult: true
  result: string
  scanType: string
  charSet: 'utf8'
  /** A code that the camera sees stands in no file. */
  path: ''
  errMsg: 'scanCode:ok'
}

const answerEvent = 'scanCode'

/** Opens what is scanned. One scanner, one listener: taps in a row would otherwise open every page twice. */
const follow = (source: string, kind: ScanKind) => {
  bus.clear(answerEvent)
  bus.on<ScanAnswer>(answerEvent, async ([, hit]) => {
    if (!hit) return
    const scanner = frontPage.value
    // Tickets are told without a connection; what begins a link comes a moment after the first start.
    const params = isValidJSON(hit.result) ? {} : await getConfigParams().catch(() => undefined)
    if (frontPage.value !== scanner) return
    if (!params) return bus.emit('scan-info', { init: 'start' })
    const destination = destinationOf(hit.result, { source, kind, params })
    // A host checks one ticket after the other: the scanner waits below the check page.
    if (!destination?.page.endsWith('/check/master')) go.navigateBack()
    if (destination) void go.navigateTo(destination.page, destination.query)
  })
}

const hostWords = '扫码签到'

/** A scanner that a reload brings back is followed again. */
export const followAgain = (event: string, source: string, message: string) => {
  if (event === answerEvent && !bus.has(event)) follow(source, message === hostWords ? 1 : 2)
}

const open = async (source: string, kind: ScanKind) => {
  if ((await getCamera()) !== granted) {
    const wantsSettings = showModal({
      title: '请允许获取摄像头权限,更好的体验Velmora',
      cancelText: '取消',
      confirmText: '去设置',
    })
    return wantsSettings.then(goSetting, () => {})
  }
  follow(source, kind)
  const msg = Number(kind) === 2 ? '' : hostWords
  void go.navigateTo('/components/scan/scanCode', `source=${source}&evalName=${answerEvent}&msg=${msg}&fil=0,1,2`)
}

/** Scans a ticket, a session code or a shared link, and opens the page that it leads to. */
export const setScan = (source: string, kind: ScanKind) => void open(source, kind)
