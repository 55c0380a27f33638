import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  publicDir: false,
  resolve: { alias: { '@': here('./src') } },
  plugins: [vue()],
  test: {
    include: ['src/**/*.test.ts', 'assets/**/*.test.ts', 'server/**/*.test.ts'],
  },
})
