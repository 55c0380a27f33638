import type { Page } from 'playwright-core'
import type { Bench } from '../scripts/bench'
import { openBrowser } from '../scripts/browser'
import { serveSource } from '../scripts/site'
import { serve } from '../server/serve'
import { flags, join, openLobby } from '../tests/browser/together'
import { flyUnseen, open } from '../tests/tools'

const PLAYERS = 8
const SECONDS = 10

/** Measures what seven other players cost a game and its host. One page plays; the others only exchange messages. */
export default async function (bench: Bench): Promise<void> {
  const [server, site, browser] = await Promise.all([serve({ port: 0 }), serveSource(), openBrowser(flags)])
  const query = `?server=ws://localhost:${server.port}`
  const add = async () => {
    const page = await open(browser, `${site.address}/tests/browser/pages/session.html${query}`)
    await page.waitForFunction(() => window.player)
    return page
  }
  try {
    const host = await add()
    const code = await host.evaluate(() => window.player.session.createLobby({ city: 'paris', gameMode: 'soulmate' }))
    const game = await openLobby(browser, `${site.address}/${query}`)
    await join(game, code)
    for (let player = 2; player < PLAYERS; player++) {
      await (await add()).evaluate((code) => window.player.session.joinLobby(code), code)
    }
    await host.evaluate(() => window.player.session.broadcastGameStart())
    await flyUnseen(game)
    await host.waitForFunction((others) => window.player.countFlying() === others, PLAYERS - 1)

    bench.times('seven others in a frame', await showOthers(game), 0.5)
    const { busy, bytes } = await talk(host)
    bench.count('and their host, who hears and answers them', busy.toFixed(3), 'ms a frame')
    bench.count('each player is sent', (bytes / (PLAYERS - 1) / 1000).toFixed(1), 'kB a second')
  } finally {
    await browser.close()
    await site.close()
    await server.close()
  }
}

const showOthers = (page: Page) =>
  page.evaluate(async () => {
    const samples: number[] = []
    const { world, loop, multiplayer } = window.game ?? {}
    loop?.stop()
    world?.camera.position.set(0, 100, 0) // moves the camera to the others: distant ones cost nothing
    for (let round = 0; world && multiplayer && round < 100; round++) {
      await new Promise((done) => setTimeout(done, 16)) // the others send positions meanwhile
      const from = performance.now()
      for (let i = 0; i < 100; i++) multiplayer.update(world, 1 / 60)
      samples.push((performance.now() - from) / 100)
    }
    return samples
  })

/** Processor time of the host's scripts in ms a frame, and the bytes that it sends in a second. */
async function talk(host: Page) {
  const inspector = await host.context().newCDPSession(host)
  await inspector.send('Performance.enable', { timeDomain: 'threadTicks' })
  const read = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? 0
  }
  const before = await read()
  const sent = await host.evaluate(async (seconds) => {
    let sent = 0
    const { prototype } = RTCDataChannel
    const { send } = prototype
    prototype.send = function (this: RTCDataChannel, data: string) {
      sent += data.length
      Reflect.apply(send, this, [data])
    } as typeof send
    await new Promise((done) => setTimeout(done, 1000 * seconds))
    prototype.send = send
    return sent
  }, SECONDS)
  return { busy: ((await read()) - before) * (1000 / 60 / SECONDS), bytes: sent / SECONDS }
}
