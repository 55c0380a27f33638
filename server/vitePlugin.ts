import { spawn } from 'node:child_process'
import type { Plugin } from 'vite'

/** Starts the game server together with `npm start`, so that two browsers on this machine can play together. */
export const gameServer = (): Plugin => ({
  name: 'game-server',
  apply: 'serve',
  configureServer({ config }) {
    if (!config.server.open) return // tests start a server of their own
    const server = spawn(process.execPath, ['scripts/run.mjs', 'server/main.ts', '--beside-page'], {
      cwd: config.root,
      stdio: 'inherit',
    })
    process.once('exit', () => server.kill())
  },
})
