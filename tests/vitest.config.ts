import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

/** All tests: first those that stand beside the code, then the game in a browser. */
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
          testTimeout: 900_000, // the machine may be busy, and draws in software
          maxWorkers: '50%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
