import { setTimeout as pause } from 'node:timers/promises'
import * as v from 'valibot'
import { WebSocket } from 'ws'
import type { AddressLimits } from './AddressLimits'
import { json, word } from './formats'
import { cutOff, guard, MAX_UNREAD } from './guard'
import { logError } from './logError'

/** Seconds without a sign of life after which a browser loses its name. Pages sleep while players send out the code. */
const PATIENCE = 90
/** An offer counts as this many characters more, since it occupies the host's browser. */
const OFFER_COST = 10_000
/** How long an offer waits for its receiver in milliseconds. A host's page may be connecting again just then. */
const ABSENCE_MS = 1000
const LOOK_MS = 100
/** How many signals of a browser may wait behind an offer. Each connection has some 20. */
const MAX_WAITING = 100

const connection = { type: v.literal('data'), connectionId: word }
const sdp = v.object({ type: v.picklist(['offer', 'answer']), sdp: v.string() })
const candidate = v.object({
  candidate: v.string(),
  sdpMid: v.nullish(v.string()),
  sdpMLineIndex: v.nullish(v.number()),
  usernameFragment: v.nullish(v.string()),
})
const offer = { ...connection, sdp, label: word, reliable: v.boolean(), serialization: v.literal('raw') }

/** All that PeerJS sends for a game. Checked signals are copies without unknown fields. */
const signalSchema = v.pipe(
  json,
  v.variant('type', [
    v.object({ type: v.literal('HEARTBEAT') }),
    v.object({ type: v.literal('OFFER'), dst: word, payload: v.object(offer) }),
    v.object({ type: v.literal('ANSWER'), dst: word, payload: v.object({ ...connection, sdp }) }),
    v.object({ type: v.literal('CANDIDATE'), dst: word, payload: v.object({ ...connection, candidate }) }),
  ]),
)

type Signal = v.InferOutput<typeof signalSchema>

interface Browser {
  readonly name: string
  /** Secret by which a browser that reconnects gets its name back. */
  readonly token: string
  readonly socket: WebSocket
  readonly address: string | null
}

/**
 * The signalling server, through which browsers find each other before they connect directly. It speaks the protocol of
 * PeerJS. Each browser registers a name; a host's is the code of its game.
 */
export class Signalling {
  readonly #browsers = new Map<string, Browser>()

  constructor(readonly limits: AddressLimits) {}

  /** Registers a browser. Asking for a name that is taken counts as a wrong code: the answer shows that it exists. */
  async enter(browser: Browser): Promise<void> {
    const { name, token, socket, address } = browser
    guard(socket, PATIENCE, this.limits.shareOf(address))
    const owner = this.#browsers.get(name)
    if (owner && owner.token !== token) {
      if (await this.limits.countWrongCode(address)) send(socket, { type: 'ID-TAKEN' })
      return socket.close()
    }
    this.#browsers.set(name, browser)
    owner?.socket.terminate()
    socket.on('close', () => this.#browsers.get(name) === browser && this.#browsers.delete(name))
    let last = Promise.resolve()
    let waiting = 0
    socket.on('message', (data) => {
      const { success, output: signal } = v.safeParse(signalSchema, String(data))
      if (!success || ++waiting > MAX_WAITING) return cutOff(socket)
      // Each signal waits for the one before, so that an offer arrives before the addresses that belong to it.
      last = last
        .then(() => this.#receive(browser, signal))
        .catch((error) => {
          logError(error)
          cutOff(socket)
        })
        .finally(() => waiting--)
    })
    send(socket, { type: 'OPEN' })
  }

  async #receive({ name, socket, address }: Browser, signal: Signal): Promise<void> {
    if (socket.readyState !== WebSocket.OPEN || signal.type === 'HEARTBEAT') return
    const { type, dst, payload } = signal
    const isOffer = type === 'OFFER'
    if (isOffer && !this.#browsers.has(dst)) {
      if (!(await this.limits.countWrongCode(address))) return cutOff(socket)
      await this.#awaitReturn(dst)
    }
    const receiver = this.#browsers.get(dst)
    if (!receiver) return isOffer ? send(socket, { type: 'EXPIRE', src: dst }) : undefined
    const text = JSON.stringify({ type, src: name, dst, payload })
    const isAllowed = await this.limits.countSignal(address, dst, text.length + (isOffer ? OFFER_COST : 0))
    if (!isAllowed) cutOff(socket)
    // Strangers from many addresses must not get a host on a slow line cut off: they could take its name.
    else if (receiver.socket.bufferedAmount < MAX_UNREAD / 2) receiver.socket.send(text)
  }

  /** Waits until a browser called `name` is there, for a second at most. */
  async #awaitReturn(name: string): Promise<void> {
    for (let ms = 0; ms < ABSENCE_MS && !this.#browsers.has(name); ms += LOOK_MS) await pause(LOOK_MS)
  }
}

const send = (socket: WebSocket, message: object) => socket.send(JSON.stringify(message))
