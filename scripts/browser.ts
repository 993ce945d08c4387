import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'

/** Has no window to draw and takes half the time, but knows no camera. */
const windowless = 'chromium-headless-shell'
const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

/** The browser of the machine: the one named by CHROMIUM, one on the path, or Playwright's own. */
export const findBrowser = ({ withCamera = false } = {}) => {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = [
    process.env.CHROMIUM ?? '',
    ...(withCamera ? [] : folders.map((folder) => join(folder, windowless))),
    ...folders.flatMap((folder) => names.map((name) => join(folder, name))),
    ...usual,
    chromium.executablePath(),
  ]
  return places.find((place) => place && existsSync(place))
}

const run = (command: string, ...args: string[]) =>
  spawnSync(command, args, { stdio: ['ignore', 'inherit', 'inherit'] }).status === 0

const isRoot = process.getuid?.() === 0
const installPackages = (...packages: string[]) =>
  isRoot && existsSync('/usr/bin/apt-get') && run('apt-get', 'update', '-qq') && run('apt-get', 'install', '-y', '-qq', ...packages)

const hasChineseFont = () => {
  try {
    return execFileSync('fc-list', [':lang=zh', 'family']).length > 0
  } catch {
    // Only Linux lacks these fonts, and there the tool comes with the browser.
    return process.platform !== 'linux'
  }
}

/** Gets what the journeys need and a new machine lacks. */
export const prepareBrowser = () => {
  const isThere = () => Boolean(findBrowser({ withCamera: true }))
  if (!isThere() && !installPackages('chromium', windowless) && !installPackages('chromium')) run('npx', 'playwright', 'install', 'chromium')
  if (!isThere()) throw new Error('No Chromium was found and none could be installed; name one in CHROMIUM.')
  if (!hasChineseFont() && !installPackages('fonts-noto-cjk')) console.warn('No Chinese font: texts will show as boxes.')
}
