/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** 'dev' serves the local server, 'build' the settings given to the production build. */
  readonly VITE_ENVIRONMENT?: 'dev' | 'build'
  readonly [setting: `VITE_${string}`]: string | undefined
}
