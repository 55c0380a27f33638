import { spawn } from 'node:child_process'
import type { Plugin } from 'vite'

/** `npm start` brings the server up too: two browsers of this machine can play together at once. */
export const gameServer = (): Plugin => ({
  name: 'game-server',
  apply: 'serve',
  configureServer({ config }) {
    if (!config.server.open) return // tests and pictures bring their own
    const server = spawn(process.execPath, ['scripts/run.mjs', 'server/main.ts', '--beside-page'], {
      cwd: config.root,
      stdio: 'inherit',
    })
    process.once('exit', () => server.kill())
  },
})
