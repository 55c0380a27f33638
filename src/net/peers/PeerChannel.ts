import type { DataConnection } from 'peerjs'
import { isWireRecord, type WireRecord } from '../messages'

/** Characters that every browser takes at once. */
const PIECE = 16_000
/** Each begins with one of these. */
const MORE = '+'
const END = '.'
const HEARTBEAT_MS = 1000
/** A game in a window behind others speaks once a second. */
const SILENCE_MS = 4000
const TIMEOUT_MS = 12_000
/** Messages between two heartbeats. After a broken line ten seconds come at once; more than this, no player says. */
const MAX_MESSAGES = 2000
/** What waits to be sent, in bytes: above it poses are left out. The next ones say it better. */
const CONGESTED = 64 * 1024

export interface ChannelEvents {
  onRecord(record: WireRecord): void
  /** `mayBeThere`: the other side has not left; one of both could not hear. */
  onClose(mayBeThere: boolean): void
  /** Nothing is heard; or again. */
  onSilence?(isSilent: boolean): void
}

/** One connection between two players. Records travel as text, as many together as there are. */
export class PeerChannel {
  readonly #heartbeat: ReturnType<typeof setInterval>
  #lastHeard = performance.now()
  #lastBeat = performance.now()
  /** This page itself hung, or its machine slept. */
  #lastWakeUp = Number.NEGATIVE_INFINITY
  #isSilent = false
  #isClosed = false
  #received = 0
  #text = ''

  /** `maxLength`: characters that the other side may send in one go. */
  constructor(
    readonly connection: DataConnection,
    readonly maxLength: number,
    readonly events: ChannelEvents,
  ) {
    connection.on('data', (data) => this.#receive(data))
    connection.on('close', () => this.#end(this.#hasSlept()))
    connection.on('error', (error) => console.warn('[WebRTC] Connection error:', error))
    this.#heartbeat = setInterval(() => this.#beat(), HEARTBEAT_MS)
  }

  get isCongested(): boolean {
    return (this.connection.dataChannel?.bufferedAmount ?? 0) > CONGESTED
  }

  send(text: string): void {
    if (!this.connection.open) return
    for (let from = 0; from < text.length; from += PIECE) {
      const isLast = from + PIECE >= text.length
      this.connection.send((isLast ? END : MORE) + text.slice(from, from + PIECE))
    }
  }

  #beat(): void {
    const now = performance.now()
    if (now - this.#lastBeat > SILENCE_MS) this.#lastWakeUp = now
    this.#lastBeat = now
    this.#received = 0
    const silence = now - this.#lastHeard
    if (silence > TIMEOUT_MS) this.#end(true)
    else if (silence > SILENCE_MS) this.#reportSilence(true)
    if (this.connection.open) this.connection.send('')
  }

  /** Meanwhile the other side may have hung up. */
  #hasSlept(): boolean {
    const now = performance.now()
    return now - this.#lastBeat > SILENCE_MS || now - this.#lastWakeUp < SILENCE_MS
  }

  #reportSilence(isSilent: boolean): void {
    if (isSilent !== this.#isSilent) this.events.onSilence?.(isSilent)
    this.#isSilent = isSilent
  }

  #receive(data: unknown): void {
    if (this.#isClosed) return // what was on its way
    this.#lastHeard = performance.now()
    this.#reportSilence(false)
    const isWithinLimits =
      typeof data === 'string' && this.#text.length + data.length <= this.maxLength && ++this.#received < MAX_MESSAGES
    if (isWithinLimits) this.#read(data)
    else this.#end(false)
  }

  #read(piece: string): void {
    this.#text += piece.slice(1)
    if (piece[0] !== END) return
    const text = this.#text
    this.#text = ''
    for (const record of parse(text)) if (isWireRecord(record)) this.events.onRecord(record)
  }

  #end(mayBeThere: boolean): void {
    if (this.#isClosed) return
    this.close()
    this.events.onClose(mayBeThere)
  }

  /** Nobody is told on this side. */
  close(): void {
    this.#isClosed = true
    clearInterval(this.#heartbeat)
    this.connection.close()
  }
}

function parse(text: string): unknown[] {
  try {
    const records = JSON.parse(text)
    return Array.isArray(records) ? records : []
  } catch {
    return []
  }
}
