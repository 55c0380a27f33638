import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

/** Runs all tests: first the unit tests, which stand beside the code, then those that play the game in a browser. */
export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      './vite.config.ts',
      {
        resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
        test: {
          name: 'browser',
          include: ['tests/browser/*.ts'],
          runner: './tests/playRunner.ts',
          globalSetup: './tests/sites.ts',
          testTimeout: 900_000, // ms, enough for a busy machine without a graphics card
          maxWorkers: '50%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
