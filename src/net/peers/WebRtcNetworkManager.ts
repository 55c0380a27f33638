import type { DataConnection, Peer } from 'peerjs'
import { i18n } from '@/i18n/i18n'
import type { WireRecord } from '../messages'
import { refusalText } from '../refusal'
import { PEER_CODE_LENGTH, randomRoomCode } from '../roomCodes'
import { limitSignals } from './limitSignals'
import { P2PNetworkManager } from './P2PNetworkManager'
import { PeerChannel } from './PeerChannel'

const WEBRTC_CONNECT_TIMEOUT = 15_000 // ms
/**
 * Time in milliseconds within which a host must answer a player who reconnects to a running game. A host that hangs
 * stays registered for a while, and each attempt to reach it keeps the players from choosing a new one.
 */
const ANSWER_TIMEOUT = 5000
/** How many random codes are tried for a new room, since others may use the first ones. */
const WEBRTC_ROOM_ID_ATTEMPTS = 3
/** Longest text that a player may send to the host, in characters. */
const MAX_REPORT = 64 * 1024
/** Longest text that a host may send, in characters. It has room for a snapshot of the game. */
const MAX_SNAPSHOT = 8 * 1024 * 1024
/** How many connections may wait for their `join` message. A further one closes the oldest. */
const MAX_PENDING = 16
/** Time within which a new connection must send `join`. */
const JOIN_TIMEOUT = 5000 // ms
/** Types of errors that connecting guests cause. They aren't shown to the host's player: guests control their texts. */
const GUEST_ERRORS = ['peer-unavailable', 'webrtc']
/** Pause in milliseconds before reconnecting to the signalling server. It doubles with each attempt of a host. */
const RECONNECT_PAUSE = 500
const MAX_RECONNECT_PAUSE = 4000
/** How long a player in a running game tries to reach the signalling server, in milliseconds. */
const MAX_OFFLINE = 60_000
/** Pause between two searches of a host for the players that it has lost, in milliseconds. */
const SEARCH_PAUSE = 5000
/** How many times a host searches for players that it has lost before it gives up. */
const SEARCHES = 24
/** Shortest time between two batches of poses, in milliseconds. */
const POSE_BATCH_MS = 40
/** Options of every connection between players. Hosts refuse other formats. */
const CONNECTION = { reliable: true, serialization: 'raw' }
const isReplaceable = ({ type }: WireRecord) => type === 'playerMoved' || type === 'soulmateUpdate'

/** Connects each player's browser directly to the host's. The signalling server only helps them to find each other. */
export class WebRtcNetworkManager extends P2PNetworkManager {
  #peer: Peer | null = null
  #host: PeerChannel | null = null
  /** The host's connections to its players, by player id. */
  readonly #players = new Map<string, PeerChannel>()
  /** The host's connections that haven't sent `join` yet, the oldest first. */
  readonly #pending = new Set<PeerChannel>()
  #poses: WireRecord[] = []
  #lastPoses = 0
  /** Leaves the game when the page closes, so that the others notice at once. */
  readonly #leaveOnPageHide = () => void this.leaveTransportLobby()

  constructor(
    readonly serverUrl: string,
    readonly iceServers: RTCIceServer[],
  ) {
    super()
  }

  protected generatePlayerId(): string {
    return `w-${randomRoomCode(6)}`
  }

  protected async createTransportLobby(name?: string): Promise<string> {
    for (let attempt = 1; ; attempt++) {
      try {
        const peer = await this.#register(name ?? randomRoomCode(PEER_CODE_LENGTH), 'multiplayer.signalingTimeout')
        peer.on('connection', (connection) => {
          if (connection.serialization === 'raw') this.#accept(connection)
          else connection.close() // other formats collect parts of a message without limit
        })
        this.#keepRegistered(peer)
        peer.on('error', (error) => {
          console.warn('[WebRTC] Peer error:', error)
          if (!GUEST_ERRORS.includes(error.type)) this.onError?.(error)
        })
        return peer.id
      } catch (error) {
        const isTaken = (error as Error).cause === 'unavailable-id'
        if (!isTaken || name || attempt === WEBRTC_ROOM_ID_ATTEMPTS) throw error
      }
    }
  }

  /**
   * Keeps a host registered at the signalling server, also when that restarts. Connected players don't need the server,
   * but new ones and those who lost their connection find the host there.
   */
  #keepRegistered(peer: Peer): void {
    let pause = RECONNECT_PAUSE
    peer.on('open', () => {
      pause = RECONNECT_PAUSE
      if (!this._gameStarted) this.onHostMigrated?.()
    })
    peer.on('disconnected', () => {
      if (this.#peer !== peer) return // this player has left
      if (!this._gameStarted) this.onHostMigrating?.()
      setTimeout(() => this.#peer === peer && peer.reconnect(), pause)
      pause = Math.min(2 * pause, MAX_RECONNECT_PAUSE)
    })
  }

  protected async joinTransportLobby(code: string): Promise<string> {
    const hostId = code.trim().toUpperCase()
    const peer = await this.#register(randomRoomCode(PEER_CODE_LENGTH), 'multiplayer.hostTimeout')
    const connection = peer.connect(hostId, CONNECTION)
    await settle(peer, 'multiplayer.hostTimeout', (resolve, giveUp) => {
      connection.on('open', resolve)
      const hasAnswered = () => Boolean(connection.peerConnection?.remoteDescription)
      if (this._gameStarted) setTimeout(() => hasAnswered() || giveUp(), ANSWER_TIMEOUT)
    })
    this.#host = new PeerChannel(connection, MAX_SNAPSHOT, {
      onRecord: (record) => this.handlePeerMessage('', record),
      onClose: (mayBeThere) => void this.migrateHost({ mayBeThere }),
      onSilence: (isSilent) => (isSilent ? this.onHostMigrating?.() : this.onHostMigrated?.()),
    })
    return hostId
  }

  /** Registers this player under `id` at the signalling server. In a running game it retries for up to a minute. */
  async #register(id: string, timeoutText: string): Promise<Peer> {
    const end = performance.now() + (this._gameStarted ? MAX_OFFLINE : 0)
    for (;;) {
      try {
        return await this.#tryToRegister(id, timeoutText)
      } catch (error) {
        if ((error as Error).cause !== 'network' || performance.now() > end) throw error
        await new Promise((resolve) => setTimeout(resolve, RECONNECT_PAUSE))
      }
    }
  }

  async #tryToRegister(id: string, timeoutText: string): Promise<Peer> {
    const { Peer } = await import('peerjs')
    this.#peer?.destroy()
    const { hostname, port, protocol, pathname } = new URL(this.serverUrl)
    const secure = protocol === 'wss:' || protocol === 'https:'
    // Every option is needed: the defaults point to a public server.
    const peer = new Peer(id, {
      host: hostname,
      port: Number(port) || (secure ? 443 : 80),
      path: `${pathname.replace(/\/$/, '')}/peer`,
      secure,
      config: { iceServers: this.iceServers },
    })
    limitSignals(peer)
    this.#peer = peer
    addEventListener('pagehide', this.#leaveOnPageHide)
    await settle(peer, timeoutText, (resolve) => peer.on('open', resolve))
    return peer
  }

  /** Accepts a connection to this host. Its first valid `join` message assigns it to a player for good. */
  #accept(connection: DataConnection): void {
    if (this.#pending.size >= MAX_PENDING) this.#closePending([...this.#pending][0])
    let playerId: string | null = null
    const channel = new PeerChannel(connection, MAX_REPORT, {
      onRecord: (record) => {
        playerId ??= this.#identify(channel, record)
        if (playerId) this.handlePeerMessage(playerId, record)
      },
      onClose: (mayBeThere) => {
        this.#pending.delete(channel)
        if (!playerId) return
        this.#removePlayer(playerId)
        if (mayBeThere && this._gameStarted && this.#players.size === 0) void this.#searchForPlayers()
      },
    })
    this.#pending.add(channel)
    connection.on('open', () => setTimeout(() => this.#closePending(channel), JOIN_TIMEOUT))
  }

  /**
   * Looks for the game's next host after all players were lost. If there is one, it was this host that was offline, and
   * it joins the others.
   */
  async #searchForPlayers(): Promise<void> {
    const peer = this.#peer
    for (let searches = 0; searches < SEARCHES; ) {
      if (!peer || this.#peer !== peer || this.#players.size > 0) return
      if (peer.open) searches++
      if (peer.open && (await isReachable(peer, this.nextRoomName()))) return this.followPlayers()
      await new Promise((resolve) => setTimeout(resolve, SEARCH_PAUSE))
    }
  }

  /** Closes a connection unless it has sent `join` meanwhile. */
  #closePending(channel: PeerChannel): void {
    if (this.#pending.delete(channel)) channel.close()
  }

  #identify(channel: PeerChannel, { type, playerId }: WireRecord): string | null {
    const isName = typeof playerId === 'string' && playerId.length > 0 && playerId.length <= 64
    if (type !== 'join' || !isName || playerId === this.playerId || this.#players.has(playerId)) return null
    this.#pending.delete(channel)
    this.#players.set(playerId, channel)
    return playerId
  }

  #removePlayer(playerId: string): void {
    this.#players.delete(playerId)
    this.peerGone(playerId)
  }

  protected sendToHost(record: WireRecord): void {
    this.#host?.send(JSON.stringify([record]))
  }

  protected sendToPeer(playerId: string, record: WireRecord): void {
    this.#players.get(playerId)?.send(JSON.stringify([record]))
  }

  /**
   * Poses are collected and sent as one text to all players, even to the one whose pose it is, who ignores it. No timer
   * sends them, because background tabs run timers late.
   */
  protected broadcastToAllPeers(record: WireRecord, except?: string): void {
    if (isReplaceable(record)) {
      this.#poses.push(record)
      if (performance.now() - this.#lastPoses >= POSE_BATCH_MS) this.#sendPoses()
    } else {
      const text = JSON.stringify([record])
      for (const [playerId, channel] of this.#players) if (playerId !== except) channel.send(text)
    }
  }

  #sendPoses(): void {
    const text = JSON.stringify(this.#poses)
    for (const channel of this.#players.values()) if (!channel.isCongested) channel.send(text)
    this.#poses = []
    this.#lastPoses = performance.now()
  }

  protected disconnectPeer(playerId: string): void {
    this.#players.get(playerId)?.close()
    this.#removePlayer(playerId)
  }

  protected async leaveTransportLobby(): Promise<void> {
    removeEventListener('pagehide', this.#leaveOnPageHide)
    this.#host?.close()
    this.#host = null
    for (const channel of [...this.#players.values(), ...this.#pending]) channel.close()
    this.#players.clear()
    this.#pending.clear()
    const peer = this.#peer
    this.#peer = null
    peer?.destroy()
  }
}

/** Resolves with whether a peer of this name can be reached. */
function isReachable(peer: Peer, name: string): Promise<boolean> {
  const connection = peer.connect(name, CONNECTION)
  return new Promise((resolve) => {
    connection.on('open', () => {
      connection.close()
      resolve(true)
    })
    setTimeout(resolve, SEARCH_PAUSE, false)
  })
}

/**
 * Waits until `listen` calls its first callback. Rejects if the peer reports an error first. After 15 seconds, or when
 * `listen` calls its second callback, it rejects with the text of the key `timeoutText`.
 */
function settle(
  peer: Peer,
  timeoutText: string,
  listen: (resolve: () => void, giveUp: () => void) => void,
): Promise<void> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new Error(i18n.global.t(timeoutText)))
    const timer = setTimeout(giveUp, WEBRTC_CONNECT_TIMEOUT)
    const fail = (error: Error & { type?: string }) => {
      clearTimeout(timer)
      reject(new Error(refusalText(error, 'multiplayer.connectionError'), { cause: error.type }))
    }
    peer.once('error', fail)
    listen(() => {
      clearTimeout(timer)
      peer.off('error', fail)
      resolve()
    }, giveUp)
  })
}
