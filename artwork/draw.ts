/**
 * Draws every picture of the app into public/static: `npx tsx artwork/draw.ts [part of an address]`.
 * Needs Chromium, pngquant and ImageMagick. Ends with an error when the app names a picture that doesn't exist.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { icons } from './icons'
import type { Picture } from './kit'
import { loading, scenes } from './scenes'

/**
 * The address is resolved against this module's own place, so the script finds the project folder
 * whatever directory it is started from.
 */
const root = fileURLToPath(new URL('..', import.meta.url))
/**
 * On an address that stands in both sets the scene wins, because later keys overwrite earlier
 * ones.
 */
const files = { ...icons, ...scenes }
const wanted = process.argv[2] ?? ''

const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' })
const page = await browser.newPage()

async function draw({ width, height, art, scale = 1.5 }: Picture, file: string) {
  // Sizes become whole pixels here: 135 by 40 units at 1.5 gives 202.5 by 60, drawn as 203 by 60.
  // The viewBox keeps the exact units, and preserveAspectRatio="none" stretches the art over that
  // last half pixel.
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
  await page.setViewportSize(size)
  await page.setContent(
    `<body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" style="display:block" width="${size.width}"
      height="${size.height}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="none">${art}</svg>`,
  )
  mkdirSync(dirname(file), { recursive: true })
  // JPEG has no transparency; for the others, omitBackground drops the page's white so that the
  // corners around a round badge stay see-through.
  if (file.endsWith('.jpg')) await page.screenshot({ path: file, type: 'jpeg', quality: 88 })
  else await page.screenshot({ path: file, omitBackground: true })
}

const pngs: string[] = []
for (const [address, picture] of Object.entries(files)) {
  if (!address.includes(wanted)) continue
  const file = join(root, 'public', address)
  await draw(picture, file)
  if (file.endsWith('.png')) pngs.push(file)
}
// One call handles all the collected files and overwrites them in place. A non-zero exit makes
// execFileSync throw, which stops the run here.
if (pngs.length)
  execFileSync('pngquant', ['--force', '--ext=.png', '--strip', '--speed=1', '--quality=80-98', ...pngs])

if (loading.address.includes(wanted)) {
  const folder = mkdtempSync(join(tmpdir(), 'frames-'))
  const frames = loading.frames.map((_, index) => join(folder, `${100 + index}.png`))
  for (const [index, frame] of loading.frames.entries()) await draw(frame, frames[index])
  const gif = join(root, 'public', loading.address)
  mkdirSync(dirname(gif), { recursive: true })
  // The delay counts hundredths of a second, so a frame lasts 70 ms, and loop 0 repeats without
  // end. Optimize works on frames already read, so it has to follow them.
  execFileSync('convert-im6.q16', ['-delay', '7', '-loop', '0', ...frames, '-layers', 'Optimize', gif])
  rmSync(folder, { recursive: true })
}
await browser.close()

const named = new Set<string>()
// Tests are skipped. Just addresses written out in full are found: one built with `${…}` breaks
// the pattern, so it isn't checked.
for (const folder of ['src', 'server', 'contracts'])
  for (const file of readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }))
    if (/(?<!\.test)\.(ts|vue|css)$/.test(file))
      for (const [address] of readFileSync(join(root, folder, file), 'utf8').matchAll(
        /\/static\/[\w/.-]+\.(png|jpg|gif|svg)/g,
      ))
        named.add(address)
const missing = [...named].filter((address) => !existsSync(join(root, 'public', address)))
if (missing.length) {
  console.error(`No picture for:\n${missing.join('\n')}`)
  process.exitCode = 1
}
