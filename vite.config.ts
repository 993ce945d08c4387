import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { rpx } from './rpx.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  // Pictures are addressed as they lie under static/.
  plugins: [vue({ template: { transformAssetUrls: false } })],
  resolve: { alias: { '@': folder('./src'), '@contracts': folder('./contracts') } },
  css: { postcss: { plugins: [rpx()] } },
  build: { target: 'es2022', assetsInlineLimit: 0 },
  worker: { format: 'es' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  test: {
    include: ['{src,server,contracts}/**/*.test.ts'],
    environment: 'node',
    env: { TZ: 'Asia/Shanghai' },
  },
})
