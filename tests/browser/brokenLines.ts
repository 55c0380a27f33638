import assert from 'node:assert/strict'
import { type ChildProcess, spawn } from 'node:child_process'
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import type { Browser, Page } from 'playwright-core'
import { RoomServerNetworkManager } from '@/net/room/RoomServerNetworkManager'
import { projectRoot } from '../../scripts/load.mjs'
import { serve } from '../../server/serve'
import { countLeftovers, open } from '../tools'

export { flags } from './together'

interface Room {
  code: string
  host: Page
  guests: Page[]
  /** Relay between the first guest and the other players, to cut its connection. */
  relay: UdpRelay
}

/**
 * Faults in a game of three players. Each returns the players who are left: they all have to see one another fly
 * afterwards.
 */
const FAULTS: Record<string, (room: Room) => Promise<Page[]>> = {
  async 'the connection of a guest is cut for ten seconds, then until host and guest give up waiting'(room) {
    const { host, guests, relay } = room
    for (const ms of [10_000, 12_000]) {
      relay.isCut = true
      await host.waitForTimeout(ms)
      relay.isCut = false
      await flyTogether([host, ...guests])
    }
    return [host, ...guests]
  },

  async 'the window of the host is in the background'({ code, host, guests }) {
    await host.evaluate(() => {
      window.isInBackground = true
    })
    await host.waitForTimeout(15_000)
    assert.equal(await guests[0].evaluate(() => window.player.session.roomId), code)
    return [host, ...guests]
  },

  async 'a guest hangs until the host has removed it'({ host, guests }) {
    const inspector = await host.context().newCDPSession(guests[0])
    await inspector.send('Debugger.enable')
    await inspector.send('Debugger.pause')
    await host.waitForFunction(() => window.player.session.remotePlayers.size === 1)
    await inspector.send('Debugger.resume')
    await inspector.detach()
    return [host, ...guests]
  },

  async 'the host hangs until the guests have a new one'({ code, host, guests }) {
    const inspector = await host.context().newCDPSession(host)
    await inspector.send('Debugger.enable')
    await inspector.send('Debugger.pause')
    for (const guest of guests)
      await guest.waitForFunction((code) => window.player.session.roomId === code, `${code}-M1`)
    await inspector.send('Debugger.resume')
    await inspector.detach()
    return [host, ...guests]
  },

  async 'both guests become the host at once'({ host, guests }) {
    for (const guest of guests) {
      await guest.evaluate(() => {
        const { session } = window.player // makes each guest forget the other one
        for (const id of session.remotePlayers.keys()) if (id !== session._hostPlayerId) session.unregisterPlayer(id)
      })
    }
    await host.close({ runBeforeUnload: true })
    return guests
  },

  async 'a stranger floods the host with messages'({ code, host, guests }) {
    const before = await countLeftovers(host)
    const stranger = await openPlayer(host.context().browser(), host.url())
    await stranger.evaluate((code) => window.player.flood(code), code)
    const { players, gridHitData, landmarks } = await host.evaluate(() => {
      const { hostAuthority } = window.player.session
      return JSON.parse(JSON.stringify(hostAuthority?.serialize()))
    })
    assert.deepEqual([players.length, gridHitData, landmarks], [3, {}, []])
    const { heap } = await countLeftovers(host)
    assert.ok(heap < before.heap + 10, `the host holds ${heap} MB, before ${before.heap}`)
    return [host, ...guests]
  },

  async 'a stranger takes the room to which the game would move'({ code, host, guests }) {
    const stranger = await openPlayer(host.context().browser(), host.url())
    await stranger.evaluate((code) => window.player.poseAsHost(code), `${code}-M1`)
    await host.close({ runBeforeUnload: true })
    return guests
  },

  async 'the host crashes, and a stranger takes its room'({ code, host, guests }) {
    const stranger = await openPlayer(host.context().browser(), host.url())
    const isPosing = stranger.evaluate((code) => window.player.poseAsHost(code), code)
    host.goto('chrome://crash').catch(() => {})
    await isPosing
    await stranger.waitForFunction(() => window.player.connectionCount > 0)
    return guests
  },

  async 'a stranger opens sixteen connections and joins with none'({ host, guests }) {
    const [waiting, friend, stranger] = await addPlayers(host, 3)
    const code = await waiting.evaluate(createLobby)
    const areClosed = stranger.evaluate((code) => window.player.connectWithoutJoining(code), code)
    await stranger.waitForFunction(() => window.player.connectionCount === 16)
    await friend.evaluate((code) => window.player.session.joinLobby(code), code)
    await flyTogether([waiting, friend])
    await areClosed
    await waiting.waitForTimeout(1000)
    assert.deepEqual(await waiting.evaluate(() => window.player.events), [])
    return [host, ...guests]
  },
}

/** Faults of the server. Each game has a server process of its own, as on the internet. */
const SERVER_FAULTS: Record<string, (room: Room, server: ServerProcess) => Promise<Page[]>> = {
  async 'the server is down while the connection of a guest is cut'({ code, host, guests, relay }, server) {
    const [waiting, friend] = await addPlayers(host, 2)
    const waitingCode = await waiting.evaluate(createLobby)
    await server.stop()
    relay.isCut = true
    await guests[0].waitForFunction(() => !window.player.session.isConnected)
    relay.isCut = false
    await server.start()
    await waiting.waitForFunction(() => window.player.events.at(-1) === 'goes on')
    await friend.evaluate((code) => window.player.session.joinLobby(code), waitingCode)
    await flyTogether([waiting, friend])
    await flyTogether([host, ...guests])
    assert.equal(await guests[0].evaluate(() => window.player.session.roomId), code)
    return [host, ...guests]
  },

  async 'the server restarts'({ host, guests }, server) {
    const [creator, friend] = [phone(server.address), phone(server.address)]
    await friend.session.joinLobby(await creator.session.createLobby({ city: 'paris', gameMode: 'soulmate' }))
    creator.session.broadcastGameStart()
    await server.stop()
    await server.start()
    assert.deepEqual([creator.events, friend.events], [['error'], ['error']])
    return [host, ...guests]
  },
}

export default async function (browser: Browser, address: string): Promise<void> {
  const server = await serve({ port: 0 })
  const urlOf = (server: string) => `${address}/tests/browser/pages/session.html?server=${server}`
  const serverAddress = `ws://localhost:${server.port}`
  async function survive(name: string, room: Room, cause: (room: Room) => Promise<Page[]>) {
    const left = await cause(room)
    await flyTogether(left).catch((error) => assert.fail(`${name}: ${error}`))
  }
  try {
    await Promise.all([
      phoneReconnects(server.port),
      ...Object.entries(FAULTS).map(async ([name, cause]) =>
        survive(name, await play(browser, urlOf(serverAddress)), cause),
      ),
      ...Object.entries(SERVER_FAULTS).map(async ([name, cause]) => {
        const own = new ServerProcess()
        await own.start()
        try {
          await survive(name, await play(browser, urlOf(own.address)), (room) => cause(room, own))
        } finally {
          await own.stop()
        }
      }),
    ])
  } finally {
    await server.close()
  }
}

/**
 * A phone that has created a game loses its connection for 25 s. A friend can join meanwhile, and then the phone
 * reconnects to the same game. It does so, too, when its connection works again just after it has given it up.
 */
async function phoneReconnects(port: number): Promise<void> {
  const relay = new TcpRelay(port)
  const creator = phone(await relay.open())
  const friend = phone(`ws://localhost:${port}`)
  const code = await creator.session.createLobby({ city: 'paris', gameMode: 'soulmate' })
  await creator.session.waitForCity()
  relay.cut()
  await friend.session.joinLobby(code)
  await new Promise((resolve) => setTimeout(resolve, 25_000))
  await relay.open()
  const isConnected = async (isIt: boolean) => {
    while (creator.session.isConnected !== isIt) await new Promise((resolve) => setTimeout(resolve, 100))
  }
  await isConnected(true)
  relay.hold()
  await isConnected(false)
  relay.release()
  await isConnected(true)
  assert.deepEqual([creator.session.remotePlayers.size, friend.events], [1, []])
  for (const { session } of [creator, friend]) session.dispose()
  relay.cut()
}

function phone(server: string) {
  const session = new RoomServerNetworkManager(server)
  const events: string[] = []
  session.onDisconnected = (reason) => events.push(reason)
  return { session, events }
}

async function play(browser: Browser, url: string): Promise<Room> {
  const relay = new UdpRelay()
  const [host, ...guests] = [
    await openPlayer(browser, url),
    await openPlayer(browser, url, relay),
    await openPlayer(browser, url),
  ]
  const code = await host.evaluate(createLobby)
  for (const guest of guests) await guest.evaluate((code) => window.player.session.joinLobby(code), code)
  await flyTogether([host, ...guests])
  await host.evaluate(() => window.player.session.broadcastGameStart())
  for (const guest of guests) await guest.waitForFunction(() => window.player.session._gameStarted)
  return { code, host, guests, relay }
}

async function openPlayer(browser: Browser | null, url: string, relay?: UdpRelay): Promise<Page> {
  assert.ok(browser)
  const page = await open(browser, url, {}, async (page) => {
    await page.addInitScript(throttleTimers)
    await relay?.attach(page)
  })
  await page.waitForFunction(() => window.player)
  return page
}

const createLobby = () => window.player.session.createLobby({ city: 'paris', gameMode: 'soulmate' })

/** Opens more players who use the same server as `player` and are in no game yet. */
const addPlayers = (player: Page, count: number) =>
  Promise.all(Array.from({ length: count }, () => openPlayer(player.context().browser(), player.url())))

async function flyTogether(players: Page[]): Promise<void> {
  for (const page of players)
    await page.waitForFunction((others) => window.player.countFlying() === others, players.length - 1)
}

/** Runs the page's timers only once a second while `isInBackground` is set, as browsers do in hidden windows. */
function throttleTimers() {
  const { setInterval } = window
  const rest = (act: () => void, ms: number) =>
    setInterval(() => {
      if (!window.isInBackground || performance.now() % 1000 < ms) act()
    }, ms)
  Object.assign(window, { setInterval: rest })
}

/** Passes on the UDP packets between a page and its peers, unless the connection is cut. */
class UdpRelay {
  isCut = false

  /** Makes the page reach its peers only through relays. Call it before the page is loaded. */
  async attach(page: Page): Promise<void> {
    await page.exposeFunction('openRelay', (port: number) => this.#open(port))
    await page.addInitScript(() => {
      const { prototype } = RTCPeerConnection
      const { addIceCandidate } = prototype
      prototype.addIceCandidate = async function (this: RTCPeerConnection, offered?: RTCIceCandidateInit | null) {
        const words = offered?.candidate?.split(' ') ?? [] // such as "candidate:… 1 udp … address port …"
        if (words[2]?.toLowerCase() !== 'udp') return
        const { openRelay } = window as unknown as { openRelay(port: number): Promise<number> }
        words.splice(4, 2, '127.0.0.1', String(await openRelay(Number(words[5]))))
        await Reflect.apply(addIceCandidate, this, [{ ...offered, candidate: words.join(' ') }])
      }
      // Hides the page's own addresses from its peers, so that they have to use the relay.
      Object.defineProperty(prototype, 'onicecandidate', { set() {} })
    })
  }

  /** Opens a relay to the peer's port `far`, and resolves with the port of the relay. */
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

/** Passes on the connections between a phone and the server. They can be cut, and opened again at the same port. */
class TcpRelay {
  #relay = createServer()
  #port = 0
  readonly #sockets = new Set<Socket>()

  constructor(readonly far: number) {}

  async open(): Promise<string> {
    this.#relay = createServer((near) => {
      const far = connect(this.far, 'localhost')
      for (const socket of [near, far]) this.#sockets.add(socket.on('error', () => {}))
      near.pipe(far).pipe(near)
    }).listen(this.#port)
    await once(this.#relay, 'listening')
    this.#port = (this.#relay.address() as AddressInfo).port
    return `ws://localhost:${this.#port}`
  }

  /** Keeps back all that is sent over the present connections, until `release` passes it on. */
  hold(): void {
    for (const socket of this.#sockets) socket.cork()
  }

  release(): void {
    for (const socket of this.#sockets) socket.uncork()
  }

  cut(): void {
    this.#relay.close()
    for (const socket of this.#sockets) socket.destroy()
    this.#sockets.clear()
  }
}

/** Runs `npm run server` in a process of its own. Its address stays the same after a restart. */
class ServerProcess {
  #port = '0'
  #process: ChildProcess | null = null

  get address(): string {
    return `ws://localhost:${this.#port}`
  }

  async start(): Promise<void> {
    this.#process = spawn(process.execPath, ['scripts/run.mjs', 'server/main.ts'], {
      cwd: projectRoot,
      env: { ...process.env, PORT: this.#port },
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const [greeting] = await once(this.#process.stdout ?? this.#process, 'data')
    this.#port = /\d+/.exec(String(greeting))?.[0] ?? this.#port
  }

  /** Asks the server to end, as a system does before a restart, and waits until it has. */
  async stop(): Promise<void> {
    const { exitCode } = this.#process ?? {}
    if (exitCode === null && this.#process?.kill()) await once(this.#process, 'exit')
  }
}
