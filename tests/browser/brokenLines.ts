import assert from 'node:assert/strict'
import { createSocket } from 'node:dgram'
import type { Browser, Page } from 'playwright-core'
import { serve } from '../../server/serve'
import { countLeftovers, open } from '../tools'

export { flags } from './together'

interface Room {
  code: string
  host: Page
  guests: Page[]
  /** Of the first guest. */
  line: Line
}

/** What happens to a game of three while it is played. Nobody lands, and those who are left see one another fly. */
const FAULTS: Record<string, (room: Room) => Promise<Page[]>> = {
  async 'a line is cut for ten seconds'({ host, guests, line }) {
    line.isCut = true
    await host.waitForTimeout(10_000)
    line.isCut = false
    return [host, ...guests]
  },

  async 'the host is behind other windows'({ code, host, guests }) {
    await host.evaluate(() => {
      window.isBehind = true
    })
    await host.waitForTimeout(15_000)
    assert.equal(await guests[0].evaluate(() => window.player.session.roomId), code)
    return [host, ...guests]
  },

  async 'a page hangs until the host has given it up'({ host, guests }) {
    const inspector = await host.context().newCDPSession(guests[0])
    await inspector.send('Debugger.enable')
    await inspector.send('Debugger.pause')
    await host.waitForFunction(() => window.player.session.remotePlayers.size === 1)
    await inspector.send('Debugger.resume')
    await inspector.detach()
    return [host, ...guests]
  },

  async 'two take over at once'({ host, guests }) {
    for (const guest of guests) {
      await guest.evaluate(() => {
        const { session } = window.player // it has never heard of the other guest
        for (const id of session.remotePlayers.keys()) if (id !== session._hostPlayerId) session.unregisterPlayer(id)
      })
    }
    await host.close({ runBeforeUnload: true })
    return guests
  },

  async 'a stranger shouts'({ code, host, guests }) {
    const before = await countLeftovers(host)
    const stranger = await add(host.context().browser(), host.url())
    await stranger.evaluate((code) => window.player.shout(code), code)
    const { players, gridHitData, landmarks } = await host.evaluate(() => {
      const { hostAuthority } = window.player.session
      return JSON.parse(JSON.stringify(hostAuthority?.serialize()))
    })
    assert.deepEqual([players.length, gridHitData, landmarks], [3, {}, []])
    const { heap } = await countLeftovers(host)
    assert.ok(heap < before.heap + 10, `the host holds ${heap} MB, before ${before.heap}`)
    return [host, ...guests]
  },
}

export default async function (browser: Browser, address: string): Promise<void> {
  const server = await serve({ port: 0 })
  const url = `${address}/tests/browser/pages/session.html?server=ws://localhost:${server.port}`
  try {
    await Promise.all(
      Object.entries(FAULTS).map(async ([name, happen]) => {
        const room = await play(browser, url)
        const left = await happen(room)
        await flyTogether(left).catch((error) => assert.fail(`${name}: ${error}`))
      }),
    )
  } finally {
    await server.close()
  }
}

async function play(browser: Browser, url: string): Promise<Room> {
  const line = new Line()
  const [host, ...guests] = [await add(browser, url), await add(browser, url, line), await add(browser, url)]
  const code = await host.evaluate(() => window.player.session.createLobby({ city: 'paris', gameMode: 'soulmate' }))
  for (const guest of guests) await guest.evaluate((code) => window.player.session.joinLobby(code), code)
  await flyTogether([host, ...guests])
  await host.evaluate(() => window.player.session.broadcastGameStart())
  for (const guest of guests) await guest.waitForFunction(() => window.player.session._gameStarted)
  return { code, host, guests, line }
}

async function add(browser: Browser | null, url: string, line?: Line): Promise<Page> {
  assert.ok(browser)
  const page = await open(browser, 'about:blank')
  await page.addInitScript(restBehind)
  await line?.lead(page)
  await page.goto(url)
  await page.waitForFunction(() => window.player)
  return page
}

async function flyTogether(players: Page[]): Promise<void> {
  for (const page of players)
    await page.waitForFunction((others) => window.player.company() === others, players.length - 1)
}

function restBehind() {
  const { setInterval } = window
  const rest = (act: () => void, ms: number) =>
    setInterval(() => {
      if (!window.isBehind || performance.now() % 1000 < ms) act()
    }, ms)
  Object.assign(window, { setInterval: rest })
}

/** A way between two pages of this machine that can be cut. */
class Line {
  isCut = false

  async lead(page: Page): Promise<void> {
    await page.exposeFunction('lead', (port: number) => this.#open(port))
    await page.addInitScript(() => {
      const { prototype } = RTCPeerConnection
      const { addIceCandidate } = prototype
      prototype.addIceCandidate = async function (this: RTCPeerConnection, offered?: RTCIceCandidateInit | null) {
        const words = offered?.candidate?.split(' ') ?? [] // "candidate:… 1 udp … address port …"
        if (words[2]?.toLowerCase() !== 'udp') return
        const { lead } = window as unknown as { lead(port: number): Promise<number> }
        words.splice(4, 2, '127.0.0.1', String(await lead(Number(words[5]))))
        await Reflect.apply(addIceCandidate, this, [{ ...offered, candidate: words.join(' ') }])
      }
      Object.defineProperty(prototype, 'onicecandidate', { set() {} }) // nobody may come another way
    })
  }

  #open(far: number): Promise<number> {
    const socket = createSocket('udp4').unref()
    let near = 0
    socket.on('message', (data, { port }) => {
      if (port !== far) near = port
      if (!this.isCut) socket.send(data, port === far ? near : far, '127.0.0.1')
    })
    return new Promise((resolve) => socket.bind(0, '127.0.0.1', () => resolve(socket.address().port)))
  }
}
