import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { ErrorCode, ServerError } from '@colyseus/core'
import ipaddr from 'ipaddr.js'
import proxyAddress from 'proxy-addr'
import { RateLimiterMemory } from 'rate-limiter-flexible'
import { TimeShare } from './TimeShare'

// Limits for all clients of one IP address together, which may be a family or a school class.

/** How many sockets may be open at once. A player has one, and two for a moment while reconnecting. */
const SOCKETS = 100
/** How many rooms may be open at once: one for each of a school class. One that is full of hits takes 10 MB. */
const ROOMS = 30
/** Wrong codes per minute. When a whole class loses its connection, all of them look for their hosts at once. */
const WRONG_CODES = { points: 200, duration: 60 }
/**
 * Characters that may be signalled to one browser per minute, enough for some 30 attempts to join it. When a home loses
 * its host, seven players try three times. More could keep a host's friends out.
 */
const SIGNALS = { points: 2 ** 19, duration: 60 }

/** Kinds of addresses that belong to this machine, or to a network that the internet doesn't reach. */
const LOCAL_RANGES = ['loopback', 'private', 'linkLocal', 'uniqueLocal', 'carrierGradeNat']

/** Limits what the clients of one IP address may do. Requests whose address is null aren't limited. */
export class AddressLimits {
  readonly #sockets = new RateLimiterMemory({ points: SOCKETS, duration: 0 })
  readonly #rooms = new RateLimiterMemory({ points: ROOMS, duration: 0 })
  readonly #wrongCodes = new RateLimiterMemory(WRONG_CODES)
  readonly #signals = new RateLimiterMemory(SIGNALS)
  readonly #shares = new Map<string, TimeShare>()

  /** `proxies`: how many reverse proxies stand before this server and pass on the client's address. */
  constructor(readonly proxies: number) {
    const forget = () => {
      for (const [address, share] of this.#shares) if (share.isIdle) this.#shares.delete(address)
    }
    setInterval(forget, 60_000).unref()
  }

  /**
   * The address under which a request is counted, or null if it isn't limited. Local addresses aren't limited when
   * there are no `proxies`, because they may belong to a proxy that wasn't configured, a home network or a test.
   */
  addressOf(request: IncomingMessage): string | null {
    const text = proxyAddress(request, (_, index) => index < this.proxies)
    try {
      const address = ipaddr.process(text)
      if (!this.proxies && LOCAL_RANGES.includes(address.range())) return null
      return address.toByteArray().slice(0, 7).join('.') // a home has up to 2⁷² IPv6 addresses, with the same first 7 bytes
    } catch {
      return text
    }
  }

  /** Counts a socket until it closes. Resolves with false if the address has too many. */
  async countSocket(address: string | null, socket: Duplex): Promise<boolean> {
    if (address === null) return true
    socket.once('close', () => release(this.#sockets, address))
    return isAllowed(this.#sockets.consume(address))
  }

  /** The address's share of the server's time. Where addresses aren't limited, each caller gets one of its own. */
  shareOf(address: string | null): TimeShare {
    const share = this.#shares.get(address ?? '') ?? new TimeShare()
    if (address !== null) this.#shares.set(address, share)
    return share
  }

  /** Whether the address may open one more room. Ask before a room is created, which costs more than this answer. */
  async mayOpenRoom(address: string | null): Promise<boolean> {
    const opened = address === null ? null : await this.#rooms.get(address)
    return !opened || opened.consumedPoints < ROOMS
  }

  /** Counts a room until the returned function is called. Resolves with null if the address has too many. */
  async countRoom(address: string | null): Promise<(() => void) | null> {
    if (address === null) return () => {}
    const end = () => void release(this.#rooms, address)
    if (await isAllowed(this.#rooms.consume(address))) return end
    end()
    return null
  }

  /** Counts a wrong code. Resolves with false if the address has tried too many. */
  async countWrongCode(address: string | null): Promise<boolean> {
    return address === null || isAllowed(this.#wrongCodes.consume(address))
  }

  /** Counts the `length` of a signal to the browser `name`. Resolves with false if it has got too much. */
  async countSignal(address: string | null, name: string, length: number): Promise<boolean> {
    return address === null || isAllowed(this.#signals.consume(`${address} ${name}`, length))
  }

  async mayTryCodes(address: string | null): Promise<boolean> {
    const tried = address === null ? null : await this.#wrongCodes.get(address)
    return !tried || tried.consumedPoints <= WRONG_CODES.points
  }

  /** Runs `enter`, which needs a right code. The code counts as wrong until it succeeds: many may be tried at once. */
  async tryCode<Answer>(address: string | null, enter: () => Promise<Answer>): Promise<Answer> {
    if (!(await this.countWrongCode(address))) throw new ServerError(429, 'too-many-codes')
    let isRight = true
    try {
      return await enter()
    } catch (error) {
      isRight = (error as ServerError).code !== ErrorCode.MATCHMAKE_INVALID_ROOM_ID
      throw error
    } finally {
      if (isRight && address !== null) await this.#wrongCodes.reward(address)
    }
  }
}

async function release(limiter: RateLimiterMemory, address: string): Promise<void> {
  const { consumedPoints } = await limiter.reward(address)
  if (consumedPoints <= 0) await limiter.delete(address)
}

const isAllowed = (consumed: Promise<unknown>): Promise<boolean> =>
  consumed.then(
    () => true,
    () => false,
  )
