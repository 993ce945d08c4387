import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: 4,
  timeout: 30_000,
  reporter: process.env.CI ? 'line' : 'list',
  use: {
    viewport: { width: 375, height: 812 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    contextOptions: { reducedMotion: 'reduce' },
    permissions: ['geolocation'],
    geolocation: { longitude: 121.4737, latitude: 31.2304 },
    trace: 'retain-on-failure',
    launchOptions: { executablePath: findBrowser() },
  },
})
