import { spawn } from 'node:child_process'
import { playInBrowser } from './browserTests'
import { projectRoot } from './load.mjs'

/** Everything that must hold before a change lands, in the order in which it fails fastest. */
const checks: [what: string, command: string][] = [
  ['types', 'vue-tsc --noEmit'],
  ['style and import order', 'biome ci --reporter=summary'],
  ['unit tests', 'vitest run'],
  ['production build', 'vite build --logLevel warn'],
]

export default async function test(): Promise<number> {
  for (const [what, command] of checks) {
    const from = Date.now()
    const code = await run(command)
    console.log(`${code ? '✗' : '✓'} ${what} (${((Date.now() - from) / 1000).toFixed(1)} s)`)
    if (code) return code
  }
  return (await playInBrowser([])) ? 0 : 1
}

function run(command: string): Promise<number> {
  const child = spawn('npx', ['--no-install', ...command.split(' ')], {
    cwd: projectRoot,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, COPY_ASSETS: 'no' }, // the tests read the tree where it stands
  })
  return new Promise((resolve) => child.on('close', (code) => resolve(code ?? 1)))
}
