import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser'

// Runs at the same time keep their results apart; a run's workers share its folder.
process.env.TEST_RESULTS ??= `test-results/${process.pid}`

// Without it the browser finds no file below a folder with Chinese letters.
process.env.LC_ALL = 'C.UTF-8'

export default defineConfig({
  testDir: 'e2e',
  outputDir: process.env.TEST_RESULTS,
  fullyParallel: true,
  // More than there are cores, and pages take longer than their tests wait.
  workers: Math.min(4, availableParallelism()),
  timeout: 60_000,
  expect: { timeout: 10_000 },
  // A failed test runs again only to leave a trace; passing then doesn't make it good.
  retries: 1,
  failOnFlakyTests: true,
  reporter: process.env.CI ? 'line' : 'list',
  projects: [
    { name: 'journeys', testIgnore: 'speed.spec.ts' },
    // Timings need the machine for themselves.
    { name: 'speed', testMatch: 'speed.spec.ts', dependencies: ['journeys'], retries: 0 },
  ],
  use: {
    viewport: { width: 375, height: 812 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    contextOptions: { reducedMotion: 'reduce' },
    permissions: ['geolocation'],
    geolocation: { longitude: 121.4737, latitude: 31.2304 },
    trace: 'on-first-retry',
    launchOptions: { executablePath: findBrowser() },
  },
})
