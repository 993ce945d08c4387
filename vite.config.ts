import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import type { NodeTransform } from '@vue/compiler-core'
import { loadEnv, type Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { rpx } from './rpx.ts'
import { localSettings } from './src/common/localSettings.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** A production build needs every setting, and nothing that only stands in for the world outside. */
const production = (given: Record<string, string>): Plugin => ({
  name: 'production',
  apply: 'build',
  buildStart() {
    const missing = Object.keys(localSettings).map((name) => `VITE_${name}`).filter((name) => !(name in given))
    if (missing.length) this.error(`These settings are missing; one that isn't used can be empty: ${missing.join(', ')}`)
  },
  generateBundle(_, files) {
    for (const file of Object.values(files)) {
      const isForDemo = file.type === 'chunk' && /["'`]\/local\/|localdevelopment/.test(file.code)
      if (isForDemo) this.error(`${file.fileName} holds what is meant for the local server`)
    }
  },
})

/** What starts the app is one piece, and what many pages place another: many small ones cost a phone more time than bytes. */
const groups = [
  // Without `main.ts`, whose calls developer tools trace: they would read the whole piece again for its lines.
  { name: 'app', tags: ['$initial' as const], test: (id: string) => !/(main\.ts|index\.html)$/.test(id), priority: 1 },
  { name: 'shared', test: /src/, minShareCount: 17 },
]

/** A button sends the form around it only where it says `type="submit"`: a choice on its way must not. */
const quietButtons: NodeTransform = (node) => {
  if (node.type !== 1 || node.tag !== 'button') return
  const { props, loc } = node
  const hasType = props.some((prop) => (prop.type === 6 ? prop.name === 'type' : prop.arg?.loc.source === 'type'))
  if (!hasType) props.push({ type: 6, name: 'type', nameLoc: loc, value: { type: 2, content: 'button', loc }, loc })
}

/** Warnings about how long parts took, and about what is a page and a part of others. */
const checks = { bundlerTimings: false, ineffectiveDynamicImport: false }

/** `{{ }}` is bounded there. */
const compilerOptions = { nodeTransforms: [quietButtons], runtimeModuleName: '@/runtime/templates' }

export default defineConfig(({ mode }) => {
  const given = loadEnv(mode, folder('.'))
  return {
    // Pictures are addressed as they lie under static/.
    plugins: [
      vue({ template: { transformAssetUrls: false, compilerOptions } }),
      given.VITE_ENVIRONMENT === 'build' && production(given),
    ],
    resolve: { alias: { '@': folder('./src'), '@contracts': folder('./contracts') } },
    css: { postcss: { plugins: [rpx()] } },
    build: {
      target: 'es2022',
      assetsInlineLimit: 0,
      rolldownOptions: { output: { codeSplitting: { groups } }, checks },
    },
    worker: { format: 'es', rolldownOptions: { checks } },
    optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
    test: {
      include: ['{src,server,contracts}/**/*.test.ts'],
      environment: 'node',
      // Password hashes are slow on purpose, and a busy machine makes them slower.
      testTimeout: 20_000,
    },
  }
})
