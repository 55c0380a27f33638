import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { ErrorCode, ServerError } from '@colyseus/core'
import ipaddr from 'ipaddr.js'
import proxyAddress from 'proxy-addr'
import { RateLimiterMemory } from 'rate-limiter-flexible'

// What all who call from one address may do together. Behind it may be a family or a school class.

/** Open at once. A player has one, and for a moment two. */
const SOCKETS = 100
/** Opened by phones within five minutes: so long a room waits for players who don't come. */
const ROOMS = { points: 50, duration: 300 }
/** A minute. When the lines of a whole class break, all look for their hosts at once. */
const WRONG_CODES = { points: 200, duration: 60 }

/** Of this machine, or of a network that the internet doesn't reach. */
const NEAR = ['loopback', 'private', 'linkLocal', 'uniqueLocal', 'carrierGradeNat']

/** Who calls this server, counted by address. A null address isn't counted. */
export class Callers {
  readonly #sockets = new RateLimiterMemory({ points: SOCKETS, duration: 0 })
  readonly #rooms = new RateLimiterMemory(ROOMS)
  readonly #wrongCodes = new RateLimiterMemory(WRONG_CODES)

  /** `proxies`: how many stand before this server and say for whom they call. */
  constructor(readonly proxies: number) {}

  /** Without proxies, whoever is near is not limited: it may be a proxy that nobody has told of, a home, or a test. */
  addressOf(request: IncomingMessage): string | null {
    const text = proxyAddress(request, (_, index) => index < this.proxies)
    try {
      const address = ipaddr.process(text)
      if (!this.proxies && NEAR.includes(address.range())) return null
      return address.toByteArray().slice(0, 8).join('.') // of the long ones a home has 2⁶⁴
    } catch {
      return text
    }
  }

  /** False: there are too many from this address. */
  async countSocket(address: string | null, socket: Duplex): Promise<boolean> {
    if (address === null) return true
    socket.once('close', async () => {
      const { consumedPoints } = await this.#sockets.reward(address)
      if (consumedPoints <= 0) await this.#sockets.delete(address)
    })
    return isAllowed(this.#sockets.consume(address))
  }

  async countRoom(address: string | null): Promise<void> {
    if (address !== null && !(await isAllowed(this.#rooms.consume(address)))) throw new ServerError(429, 'server-full')
  }

  /** False: there have been too many. */
  async countWrongCode(address: string | null): Promise<boolean> {
    return address === null || isAllowed(this.#wrongCodes.consume(address))
  }

  async mayTryCodes(address: string | null): Promise<boolean> {
    const tried = address === null ? null : await this.#wrongCodes.get(address)
    return !tried || tried.consumedPoints <= WRONG_CODES.points
  }

  /** Does what needs a right code. Many may be tried at once, so each counts until it is known to be right. */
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

const isAllowed = (consumed: Promise<unknown>): Promise<boolean> =>
  consumed.then(
    () => true,
    () => false,
  )
