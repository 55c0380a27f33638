import assert from 'node:assert/strict'
import type { HowlerGlobal } from 'howler'
import type { Browser, Page } from 'playwright-core'

type Audio = typeof import('@/state/audio/AudioManager')

declare global {
  interface Window {
    Howler: HowlerGlobal
    audio: Audio
    /** Peak of the sound that leaves the page right now, 0 to 1. */
    loudness(): number
  }
}

/**
 * Volume settings, starts and stops change how loud the page is. It is measured where the sound leaves the page, and
 * every sound file is replaced by a steady tone of one second at full volume. Streamed sound cannot be measured: the
 * title theme can be heard only from its second round on.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const warnings: string[] = []
  page.on('console', (message) => message.text().startsWith('No sound') && warnings.push(message.text()))
  await page.route('**/*.mp3', (route) =>
    route.request().url().includes('birdseed')
      ? route.fulfill({ status: 404 })
      : route.fulfill({ contentType: 'audio/wav', body: tone() }),
  )
  await openAudio(page, address)

  const hear = (volume: number) =>
    page.waitForFunction((volume) => Math.abs(window.loudness() - volume) < 0.03, volume, { timeout: 10_000 })

  await page.evaluate(() => window.audio.startTitleTheme())
  await hear(0.4)
  await page.evaluate(() => window.audio.setVolumeSetting('inGameSong', 80))
  await hear(0.8)
  await page.evaluate(() => window.audio.setVolumeSetting('master', 25))
  await hear(0.2)

  await page.evaluate(() => {
    window.audio.stopTitleTheme()
    window.audio.startTitleTheme() // while the first one fades
  })
  await page.waitForTimeout(1500)
  await hear(0.2)
  await page.evaluate(() => window.audio.stopTitleTheme())
  await hear(0)

  await page.evaluate(() => {
    window.audio.startSoundtrack()
    window.audio.stopSoundtrack() // before it has loaded
    window.audio.playBirdseedSound()
    window.audio.playBirdseedSound()
  })
  await page.waitForTimeout(500)
  assert.equal(await page.evaluate(() => window.loudness()), 0)
  assert.equal(warnings.length, 1, warnings.join('\n'))
}

/** Opens an empty page that runs this script. The script finds the sounds of the game as `audio`. */
export async function openScript(page: Page, address: string, script: string): Promise<void> {
  const body = `<script type='module'>import * as audio from '/src/state/audio/AudioManager.ts'; ${script}</script>`
  await page.route(`${address}/sound`, (route) => route.fulfill({ contentType: 'text/html', body }))
  await page.goto(`${address}/sound`)
}

async function openAudio(page: Page, address: string): Promise<void> {
  await openScript(page, address, 'window.audio = audio')
  await page.waitForFunction(() => window.audio)
  await page.evaluate(() => {
    window.audio.wakeSound()
    const ear = window.Howler.ctx.createAnalyser()
    window.Howler.masterGain.connect(ear)
    const samples = new Float32Array(ear.fftSize)
    window.loudness = () => {
      ear.getFloatTimeDomainData(samples)
      return Math.max(...samples)
    }
  })
}

/** Makes a WAV file: one second of 441 Hz, 16 bit. */
function tone(): Buffer {
  const rate = 44100
  const file = Buffer.alloc(44 + 2 * rate)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + 2 * rate, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // PCM
  file.writeUInt16LE(1, 22) // mono
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(2 * rate, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(2 * rate, 40)
  for (let i = 0; i < rate; i++)
    file.writeInt16LE(Math.round(32767 * Math.sin((2 * Math.PI * 441 * i) / rate)), 44 + 2 * i)
  return file
}
