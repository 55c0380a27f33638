import type { DataConnection } from 'peerjs'
import { isWireRecord, type WireRecord } from '../messages'

/** Longest text, in characters, that every browser can send at once. Longer ones are sent in pieces. */
const PIECE = 16_000
/** First character of every piece but the last. */
const MORE = '+'
/** First character of the last piece. */
const END = '.'
const HEARTBEAT_MS = 1000
/** Time without messages after which a silence is reported. Background tabs still send once a second. */
const SILENCE_MS = 4000
/** Time without messages after which the connection counts as lost. */
const TIMEOUT_MS = 12_000
/** Messages allowed between two heartbeats. After an interruption, those of ten seconds may arrive at once. */
const MAX_MESSAGES = 2000
/** Bytes waiting to be sent above which a connection counts as congested. Poses are skipped then. */
const CONGESTED = 64 * 1024

export interface ChannelEvents {
  onRecord(record: WireRecord): void
  /** Called when the connection is lost. `mayBeThere` says that the other side may still be online. */
  onClose(mayBeThere: boolean): void
  /** Called with true when no messages arrive any more, and with false when they do again. */
  onSilence?(isSilent: boolean): void
}

/** Connection between two players over a WebRTC data channel. Each text is a JSON array of messages. */
export class PeerChannel {
  readonly #heartbeat: ReturnType<typeof setInterval>
  #lastHeard = performance.now()
  /** When the last silence ended. */
  #lastReturn = Number.NEGATIVE_INFINITY
  #isSilent = false
  #isClosed = false
  #received = 0
  #text = ''

  /** `maxLength`: longest text in characters that the other side may send. */
  constructor(
    readonly connection: DataConnection,
    readonly maxLength: number,
    readonly events: ChannelEvents,
  ) {
    connection.on('data', (data) => this.#receive(data))
    connection.on('close', () => this.#end(this.#wasInterrupted()))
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
    this.#received = 0
    const silence = performance.now() - this.#lastHeard
    if (silence > TIMEOUT_MS) this.#end(true)
    else if (silence > SILENCE_MS) this.#reportSilence(true)
    if (this.connection.open) this.connection.send('')
  }

  /**
   * Whether the connection is silent, or was until just now, because it was cut or this page was suspended. The other
   * side may have closed it for that reason alone.
   */
  #wasInterrupted(): boolean {
    const now = performance.now()
    return now - this.#lastHeard > SILENCE_MS || now - this.#lastReturn < SILENCE_MS
  }

  #reportSilence(isSilent: boolean): void {
    if (isSilent !== this.#isSilent) this.events.onSilence?.(isSilent)
    this.#isSilent = isSilent
  }

  #receive(data: unknown): void {
    if (this.#isClosed) return // messages may still arrive after closing
    const now = performance.now()
    if (now - this.#lastHeard > SILENCE_MS) this.#lastReturn = now
    this.#lastHeard = now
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

  /** Closes the connection without calling `onClose`. */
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
