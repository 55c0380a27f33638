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

  async 'the host sleeps until the others have another one'({ code, host, guests }) {
    const inspector = await host.context().newCDPSession(host)
    await inspector.send('Debugger.enable')
    await host.evaluate(loseServer)
    await inspector.send('Debugger.pause')
    for (const guest of guests)
      await guest.waitForFunction((code) => window.player.session.roomId === code, `${code}-M1`)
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

  async 'a stranger waits in the next room'({ code, host, guests }) {
    const stranger = await add(host.context().browser(), host.url())
    await stranger.evaluate((code) => window.player.pose(code), `${code}-M1`)
    await host.close({ runBeforeUnload: true })
    return guests
  },

  async 'the host breaks down, and a stranger answers in its place'({ code, host, guests }) {
    const stranger = await add(host.context().browser(), host.url())
    const isPosing = stranger.evaluate((code) => window.player.pose(code), code)
    host.goto('chrome://crash').catch(() => {})
    await isPosing
    await stranger.waitForFunction(() => window.player.callers > 0)
    return guests
  },

  async 'sixteen callers say nothing'({ host, guests }) {
    const [waiting, friend, stranger] = await addAll(host, 3)
    const code = await waiting.evaluate(createLobby)
    const areGone = stranger.evaluate((code) => window.player.callSilently(code), code)
    await stranger.waitForFunction(() => window.player.callers === 16)
    await friend.evaluate((code) => window.player.session.joinLobby(code), code)
    await flyTogether([waiting, friend])
    await areGone
    await waiting.waitForTimeout(1000)
    assert.deepEqual(await waiting.evaluate(() => window.player.told), [])
    return [host, ...guests]
  },
}

/** The same with a server of its own, as it runs on the internet. */
const SERVER_FAULTS: Record<string, (room: Room, server: ServerProcess) => Promise<Page[]>> = {
  async 'the server is away while a line is cut'({ code, host, guests, line }, server) {
    const [waiting, friend] = await addAll(host, 2)
    const waitingCode = await waiting.evaluate(createLobby)
    await server.stop()
    line.isCut = true
    await guests[0].waitForFunction(() => !window.player.session.isConnected)
    line.isCut = false
    await server.start()
    await waiting.waitForFunction(() => window.player.told.at(-1) === 'goes on')
    await friend.evaluate((code) => window.player.session.joinLobby(code), waitingCode)
    await flyTogether([waiting, friend])
    await flyTogether([host, ...guests])
    assert.equal(await guests[0].evaluate(() => window.player.session.roomId), code)
    return [host, ...guests]
  },

  async 'a deploy'({ host, guests }, server) {
    const [creator, friend] = [phone(server.address), phone(server.address)]
    await friend.session.joinLobby(await creator.session.createLobby({ city: 'paris', gameMode: 'soulmate' }))
    creator.session.broadcastGameStart()
    await server.stop()
    await server.start()
    assert.deepEqual([creator.told, friend.told], [['error'], ['error']])
    return [host, ...guests]
  },
}

export default async function (browser: Browser, address: string): Promise<void> {
  const server = await serve({ port: 0 })
  const urlOf = (server: string) => `${address}/tests/browser/pages/session.html?server=${server}`
  const serverAddress = `ws://localhost:${server.port}`
  async function survive(name: string, room: Room, happen: (room: Room) => Promise<Page[]>) {
    const left = await happen(room)
    await flyTogether(left).catch((error) => assert.fail(`${name}: ${error}`))
  }
  try {
    await Promise.all([
      waitForPhone(server.port),
      ...Object.entries(FAULTS).map(async ([name, happen]) =>
        survive(name, await play(browser, urlOf(serverAddress)), happen),
      ),
      ...Object.entries(SERVER_FAULTS).map(async ([name, happen]) => {
        const own = new ServerProcess()
        await own.start()
        try {
          await survive(name, await play(browser, urlOf(own.address)), (room) => happen(room, own))
        } finally {
          await own.stop()
        }
      }),
    ])
  } finally {
    await server.close()
  }
}

/** Its player sends the code to friends, and one of them begins to wait meanwhile. */
async function waitForPhone(port: number): Promise<void> {
  const line = new PhoneLine(port)
  const creator = phone(await line.open())
  const friend = phone(`ws://localhost:${port}`)
  const code = await creator.session.createLobby({ city: 'paris', gameMode: 'soulmate' })
  await creator.session.waitForCity()
  line.cut()
  await friend.session.joinLobby(code)
  await new Promise((resolve) => setTimeout(resolve, 25_000))
  await line.open()
  while (!creator.session.isConnected) await new Promise((resolve) => setTimeout(resolve, 100))
  assert.deepEqual([creator.session.remotePlayers.size, friend.told], [1, []])
  for (const { session } of [creator, friend]) session.dispose()
  line.cut()
}

function phone(server: string) {
  const session = new RoomServerNetworkManager(server)
  const told: string[] = []
  session.onDisconnected = (reason) => told.push(reason)
  return { session, told }
}

async function play(browser: Browser, url: string): Promise<Room> {
  const line = new Line()
  const [host, ...guests] = [await add(browser, url), await add(browser, url, line), await add(browser, url)]
  const code = await host.evaluate(createLobby)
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

const createLobby = () => window.player.session.createLobby({ city: 'paris', gameMode: 'soulmate' })

/** More who play at the same server. */
const addAll = (player: Page, count: number) =>
  Promise.all(Array.from({ length: count }, () => add(player.context().browser(), player.url())))

async function flyTogether(players: Page[]): Promise<void> {
  for (const page of players)
    await page.waitForFunction((others) => window.player.company() === others, players.length - 1)
}

/** With the next sign of life. */
const loseServer = () =>
  new Promise<void>((resolve) => {
    const { prototype } = WebSocket
    const { send } = prototype
    prototype.send = function () {
      prototype.send = send
      this.close()
      resolve()
    }
  })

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

/** Between a phone and the server. */
class PhoneLine {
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

  cut(): void {
    this.#relay.close()
    for (const socket of this.#sockets) socket.destroy()
    this.#sockets.clear()
  }
}

/** `npm run server`, always at the same address. */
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

  /** In the ordinary way. */
  async stop(): Promise<void> {
    const { exitCode } = this.#process ?? {}
    if (exitCode === null && this.#process?.kill()) await once(this.#process, 'exit')
  }
}
