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

/** Ends a build whose settings for playing together would fail only when somebody opens a game. */
export const multiplayerSettings = (): Plugin => ({
  name: 'multiplayer-settings',
  apply: 'build',
  configResolved: ({ env }) => checkSettings(env),
})

export function checkSettings({ VITE_GAME_SERVER: server, VITE_ICE_SERVERS: ice }: Record<string, string>): void {
  if (server && !isServer(server)) throw new Error('VITE_GAME_SERVER has to be an address such as wss://example.org.')
  if (ice && !isIceList(ice))
    throw new Error(
      'VITE_ICE_SERVERS has to be a list such as [{"urls":"stun:example.org"}]. A "turn:" server also needs "username" and "credential".',
    )
}

const isServer = (text: string) => URL.canParse(text) && /^(ws|http)s?:$/.test(new URL(text).protocol)

function isIceList(text: string): boolean {
  try {
    const servers: RTCIceServer[] = JSON.parse(text)
    return servers.every(({ urls, username, credential }) => {
      const schemes = username && credential ? /^(stun|turn)s?:[^\s/]+$/i : /^stuns?:[^\s/]+$/i
      return [urls].flat().every((url) => schemes.test(url))
    })
  } catch {
    return false
  }
}
