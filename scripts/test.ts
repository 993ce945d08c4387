/*
 * Runs six checks one after another as child processes, passes on what they print, and ends with a
 * summary and an exit code. A step that fails doesn't hold back the later ones, so one run shows
 * what is broken in each.
 */
import { spawnSync } from 'node:child_process'
import { localSettings } from '../src/common/localSettings'
import { prepareBrowser } from './browser'

const steps = [
  ['Types', 'vue-tsc', '--noEmit'],
  ['Lint', 'eslint', '.'],
  ['Unit tests', 'vitest', 'run'],
  ['Production build', 'vite', 'build', '--outDir', 'dist/production', '--mode', 'production'],
  ['Build for the local server', 'vite', 'build', '--mode', 'demo'],
  ['Journeys in the browser', 'playwright', 'test'],
] as const

prepareBrowser()
// The production build wants every setting; this one only has to succeed.
for (const name of Object.keys(localSettings)) process.env[`VITE_${name}`] ??= 'test'

const results = steps.map(([name, command, ...args]) => {
  console.log(`\n── ${name}`)
  const start = Date.now()
  // A command that couldn't start or was ended by a signal has the status null, which counts as
  // failed.
  const { status } = spawnSync('npx', [command, ...args], { stdio: ['ignore', 'inherit', 'inherit'] })
  return { name, isFine: status === 0, seconds: Math.round((Date.now() - start) / 1000) }
})

console.log('\n── Summary')
for (const { name, isFine, seconds } of results) console.log(`${isFine ? '✓' : '✗'} ${name} (${seconds} s)`)
const failed = results.filter(({ isFine }) => !isFine).length
console.log(`${results.length - failed} passed, ${failed} failed`)
// Setting the code instead of leaving at once lets the summary finish printing.
process.exitCode = failed ? 1 : 0
