import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { type Browser, chromium } from 'playwright-core'

const commands = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']

const findOnPath = () =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => commands.map((name) => join(folder, name)))
    .find((file) => existsSync(file))

const flags = [
  '--enable-unsafe-swiftshader', // WebGL also where there is no graphics card
  '--ignore-gpu-blocklist',
  '--autoplay-policy=no-user-gesture-required',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
]

/** How long an action in a page may take, in ms: enough for a busy machine without a graphics card. */
const TIMEOUT = 120_000

/**
 * Opens the Chromium, Chrome or Edge of this machine, or the browser that BROWSER names. If there is none and the user
 * is root, Chromium is installed with apt-get. `extra` adds command-line switches.
 */
export async function openBrowser(extra: string[] = []): Promise<Browser> {
  const browser = await launch(extra)
  return browser.on('context', (context) => context.setDefaultTimeout(TIMEOUT))
}

async function launch(extra: string[]): Promise<Browser> {
  const args = [...flags, ...extra]
  const known = process.env.BROWSER || findOnPath()
  if (known) return chromium.launch({ executablePath: known, args })
  for (const channel of ['chrome', 'msedge']) {
    const browser = await chromium.launch({ channel, args }).catch(() => null)
    if (browser) return browser
  }
  if (existsSync('/usr/bin/apt-get') && process.getuid?.() === 0) {
    console.log('Installing Chromium with apt-get …')
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: ['ignore', 'ignore', 'inherit'] })
    return chromium.launch({ executablePath: '/usr/bin/chromium', args })
  }
  throw new Error('No browser found: install Chromium, Chrome or Edge, or set BROWSER to the path of one.')
}
