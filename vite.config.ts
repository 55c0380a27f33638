import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { assetCargo, assetTree } from './assets/vitePlugin.ts'
import { load } from './scripts/load.mjs'
import { gameServer, multiplayerSettings } from './server/vitePlugin.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig(({ command, mode }) => {
  if (command === 'build') process.env.NODE_ENV = 'production' // even if the calling script has set another value
  return {
    base: './',
    publicDir: false,
    resolve: { alias: { '@': here('./src') }, dedupe: ['three'] },
    plugins: [
      vue(),
      mode !== 'test' && assetTree(),
      process.env.COPY_ASSETS !== 'no' && assetCargo(load),
      gameServer(),
      multiplayerSettings(),
    ],
    // Finds all libraries at the start. Otherwise the page would reload when a game first imports one.
    optimizeDeps: { entries: ['*.html', 'src/**/*.{ts,vue}', '!src/**/*.test.ts'] },
    build: {
      license: { fileName: 'data/libraries.json' }, // read by the credits
      chunkSizeWarningLimit: 2000,
      rolldownOptions: { checks: { pluginTimings: false } }, // no warning that the plugin for assets is slow
    },
    test: {
      silent: 'passed-only',
      testTimeout: 60_000, // ms, enough for a busy machine
      include: ['src/**/*.test.ts', 'assets/**/*.test.ts', 'server/**/*.test.ts'],
    },
  }
})
