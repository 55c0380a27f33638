import { isWireRecord, type WireRecord } from '../messages'
import { P2PNetworkManager } from './P2PNetworkManager'

/** How long a window waits for a host's answer before the room counts as empty. */
const ANSWER_TIMEOUT_MS = 1000

interface TabMessage {
  from: string
  /** Id of a player, or "host". */
  to: string
  record?: WireRecord
  /** Connection events: "ask" looks for the host, "open" is the host's answer, "close" says that the sender leaves. */
  line?: 'ask' | 'open' | 'close'
}

const HOST = 'host'
const randomLetters = (length: number) =>
  Array.from({ length }, () => 'ABCDEFGHJKLMNPQRSTUVWXYZ'[Math.floor(24 * Math.random())]).join('')

/** Connects the windows of one browser, for developers and tests. It needs neither a server nor a network. */
export class TabNetworkManager extends P2PNetworkManager {
  #room: BroadcastChannel | null = null
  #leaveWithPage: AbortController | null = null
  readonly #peers = new Set<string>()

  protected generatePlayerId(): string {
    return `t-${randomLetters(6)}`
  }

  protected async createTransportLobby(roomCode = randomLetters(6)): Promise<string> {
    if (await this.#enterRoom(roomCode)) throw new Error('This room is taken.')
    return roomCode
  }

  protected async joinTransportLobby(code: string): Promise<string> {
    if (!(await this.#enterRoom(code))) throw new Error('Room not found. Check the code and try again.')
    return code
  }

  /** Enters a room, and resolves with whether it has a host. */
  async #enterRoom(code: string): Promise<boolean> {
    const room = new BroadcastChannel(`game ${code}`)
    const answer = new Promise<boolean>((resolve) => {
      room.onmessage = ({ data }: MessageEvent<TabMessage>) => {
        if (data.to === this.playerId && data.line === 'open') resolve(true)
        this.#read(data)
      }
      setTimeout(resolve, ANSWER_TIMEOUT_MS, false)
    })
    this.#room = room
    this.#leaveWithPage = new AbortController()
    globalThis.window?.addEventListener('pagehide', () => this.#close(), { signal: this.#leaveWithPage.signal })
    this.#write({ to: HOST, line: 'ask' })
    return answer
  }

  #write(message: Omit<TabMessage, 'from'>): void {
    this.#room?.postMessage({ ...message, from: this.playerId })
  }

  #read({ from, to, record, line }: TabMessage): void {
    const isHosting = this.hostAuthority !== null
    if (to !== this.playerId && to !== (isHosting ? HOST : null)) return
    if (line === 'ask') this.#write({ to: from, line: 'open' })
    else if (line === 'close' && isHosting) {
      this.#peers.delete(from)
      this.peerGone(from)
    } else if (line === 'close') void this.migrateHost()
    else if (isWireRecord(record)) {
      if (isHosting) this.#peers.add(from)
      this.handlePeerMessage(from, record)
    }
  }

  protected sendToHost(record: WireRecord): void {
    this.#write({ to: HOST, record })
  }

  protected sendToPeer(playerId: string, record: WireRecord): void {
    this.#write({ to: playerId, record })
  }

  protected broadcastToAllPeers(record: WireRecord, except?: string): void {
    for (const playerId of this.#peers) if (playerId !== except) this.sendToPeer(playerId, record)
  }

  protected disconnectPeer(playerId: string): void {
    this.#peers.delete(playerId)
    this.peerGone(playerId)
  }

  protected async leaveTransportLobby(): Promise<void> {
    this.#close()
  }

  #close(): void {
    if (this.#peers.size === 0) this.#write({ to: HOST, line: 'close' })
    for (const playerId of this.#peers) this.#write({ to: playerId, line: 'close' })
    this.#peers.clear()
    this.#leaveWithPage?.abort()
    this.#room?.close()
    this.#room = null
  }
}
