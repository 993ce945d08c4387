import { inTap } from './inTap'

/** What the system tells of itself. */
export const getSystemInfo = () => {
  const agent = navigator.userAgent
  const version = /(?:Android|OS) ([\d._]+)/.exec(agent)?.[1]?.replaceAll('_', '.') ?? ''
  const platform = /Android/.test(agent) ? 'android' : /iPhone|iPad|iPod/.test(agent) ? 'ios' : 'h5'
  return { platform, osName: platform === 'ios' ? 'iOS' : platform === 'android' ? 'Android' : '', version }
}

export const setIconBadge = (count: number) => {
  const badge = count ? navigator.setAppBadge?.(count) : navigator.clearAppBadge?.()
  // Only an installed app has an icon to mark.
  badge?.catch(() => {})
}

/** Colours the system's bar above the page, whose text stays readable on it. Returns what undoes that. */
export const colourStatusBar = (colour: string) => {
  const bar = document.querySelector<HTMLMetaElement>('meta[name=theme-color]')
  const former = bar?.content ?? ''
  if (bar) bar.content = colour
  return () => {
    if (bar) bar.content = former
  }
}

/** It stays where a part of the app didn't come, and says so. */
export const closeSplash = () => {
  if (document.documentElement.classList.contains('failed')) return
  const splash = document.getElementById('splash')
  splash?.classList.add('gone')
  setTimeout(() => splash?.remove(), 300)
}

/** Reports every change between online and offline; returns what ends that. */
export const onNetworkStatusChange = (report: (isConnected: boolean) => void) => {
  const tell = ({ type }: Event) => report(type === 'online')
  const events = ['online', 'offline']
  for (const event of events) addEventListener(event, tell)
  return () => events.forEach((event) => removeEventListener(event, tell))
}

export const getNetworkType = () => (navigator.onLine ? 'wifi' : 'none')

export const openInSystem = (address: string) =>
  void inTap('打开网页', () => window.open(address, '_blank', 'noopener'))
