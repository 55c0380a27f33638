import type { DataConnection, Peer } from 'peerjs'
import { i18n } from '@/i18n/i18n'
import type { WireRecord } from '../messages'
import { refusalText } from '../refusal'
import { PEER_CODE_LENGTH, randomRoomCode } from '../roomCodes'
import { P2PNetworkManager } from './P2PNetworkManager'
import { PeerLine } from './PeerLine'

const WEBRTC_CONNECT_TIMEOUT = 15_000 // ms
/** Codes to try, when others have them already. */
const WEBRTC_ROOM_ID_ATTEMPTS = 3
/** In characters: a player has little to say, a host a whole game. */
const LONGEST_REPORT = 64 * 1024
const LONGEST_SNAPSHOT = 8 * 1024 * 1024
/** Callers who have not said who they are. One more, and the first has waited long enough. */
const MOST_STRANGERS = 16
const LONGEST_SHYNESS = 5000 // ms
/** Whoever calls causes them, and their texts are its own: no host's player reads them. */
const ERRORS_OF_CALLERS = ['peer-unavailable', 'webrtc']
/** Without its line to the server nobody finds a host: it is opened anew after so many milliseconds, then twice as many. */
const RECONNECT_PAUSE = 500
const LONGEST_RECONNECT_PAUSE = 4000
/** A player whose own line is cut doesn't reach the server either. Its game waits for it so long. */
const LONGEST_OFFLINE = 60_000
/** A host that nobody hears any more looks for its players so often, in milliseconds. */
const LOOK_AROUND_PAUSE = 5000
const LOOKS_AROUND = 24
/** What the next one replaces is gathered so long, in milliseconds, and goes out together. */
const POSES_TOGETHER = 40
const isReplaced = ({ type }: WireRecord) => type === 'playerMoved' || type === 'soulmateUpdate'

/** Players talk directly, each with the host. The server only brings them together. */
export class WebRtcNetworkManager extends P2PNetworkManager {
  #peer: Peer | null = null
  #host: PeerLine | null = null
  /** A host's, by player. */
  readonly #players = new Map<string, PeerLine>()
  readonly #strangers = new Set<PeerLine>()
  #poses: WireRecord[] = []
  #lastPoses = 0
  /** Else the others would wait for somebody who has closed the window. */
  readonly #endWithPage = () => void this.leaveTransportLobby()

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
          if (connection.serialization === 'raw') this.#answer(connection)
          else connection.close() // other kinds gather pieces without end
        })
        this.#stayInReach(peer)
        peer.on('error', (error) => {
          console.warn('[WebRTC] Peer error:', error)
          if (!ERRORS_OF_CALLERS.includes(error.type)) this.onError?.(error)
        })
        return peer.id
      } catch (error) {
        const isTaken = (error as Error).cause === 'unavailable-id'
        if (!isTaken || name || attempt === WEBRTC_ROOM_ID_ATTEMPTS) throw error
      }
    }
  }

  /** The server may restart. Players are connected without it, but others, and those whose line breaks, look for the host there. */
  #stayInReach(peer: Peer): void {
    let pause = RECONNECT_PAUSE
    peer.on('open', () => {
      pause = RECONNECT_PAUSE
      if (!this._gameStarted) this.onHostMigrated?.()
    })
    peer.on('disconnected', () => {
      if (this.#peer !== peer) return // this player has left
      if (!this._gameStarted) this.onHostMigrating?.()
      setTimeout(() => this.#peer === peer && peer.reconnect(), pause)
      pause = Math.min(2 * pause, LONGEST_RECONNECT_PAUSE)
    })
  }

  protected async joinTransportLobby(code: string): Promise<string> {
    const hostId = code.trim().toUpperCase()
    const peer = await this.#register(randomRoomCode(PEER_CODE_LENGTH), 'multiplayer.hostTimeout')
    const connection = peer.connect(hostId, { reliable: true, serialization: 'raw' })
    await settle(peer, 'multiplayer.hostTimeout', (resolve) => connection.on('open', resolve))
    this.#host = new PeerLine(connection, LONGEST_SNAPSHOT, {
      onRecord: (record) => this.handlePeerMessage('', record),
      onClose: (mayBeThere) => void this.migrateHost({ mayBeThere }),
      onSilence: (isSilent) => (isSilent ? this.onHostMigrating?.() : this.onHostMigrated?.()),
    })
    return hostId
  }

  /** At the server, under a name by which others find this player. Whoever plays already waits until there is one. */
  async #register(id: string, tooLate: string): Promise<Peer> {
    const end = performance.now() + (this._gameStarted ? LONGEST_OFFLINE : 0)
    for (;;) {
      try {
        return await this.#tryToRegister(id, tooLate)
      } catch (error) {
        if ((error as Error).cause !== 'network' || performance.now() > end) throw error
        await new Promise((resolve) => setTimeout(resolve, RECONNECT_PAUSE))
      }
    }
  }

  async #tryToRegister(id: string, tooLate: string): Promise<Peer> {
    const { Peer } = await import('peerjs')
    this.#peer?.destroy()
    const { hostname, port, protocol, pathname } = new URL(this.serverUrl)
    const secure = protocol === 'wss:' || protocol === 'https:'
    // What is left out would point at a stranger's server.
    const peer = new Peer(id, {
      host: hostname,
      port: Number(port) || (secure ? 443 : 80),
      path: `${pathname.replace(/\/$/, '')}/peer`,
      secure,
      config: { iceServers: this.iceServers },
    })
    this.#peer = peer
    addEventListener('pagehide', this.#endWithPage)
    await settle(peer, tooLate, (resolve) => peer.on('open', resolve))
    return peer
  }

  /** Somebody calls this host. Who it is, the first message says, once and for all. */
  #answer(connection: DataConnection): void {
    if (this.#strangers.size >= MOST_STRANGERS) this.#turnAway([...this.#strangers][0])
    let playerId: string | null = null
    const line = new PeerLine(connection, LONGEST_REPORT, {
      onRecord: (record) => {
        playerId ??= this.#introduceLine(line, record)
        if (playerId) this.handlePeerMessage(playerId, record)
      },
      onClose: (mayBeThere) => {
        this.#strangers.delete(line)
        if (!playerId) return
        this.#lose(playerId)
        if (mayBeThere && this._gameStarted && this.#players.size === 0) void this.#lookAround()
      },
    })
    this.#strangers.add(line)
    connection.on('open', () => setTimeout(() => this.#turnAway(line), LONGEST_SHYNESS))
  }

  /** All players fell silent. Was it this host that couldn't be heard, they find another one, and it goes there too. */
  async #lookAround(): Promise<void> {
    const peer = this.#peer
    for (let looks = 0; looks < LOOKS_AROUND; ) {
      if (!peer || this.#peer !== peer || this.#players.size > 0) return
      if (peer.open) looks++
      if (peer.open && (await answers(peer, this.nextRoomName()))) return this.followPlayers()
      await new Promise((resolve) => setTimeout(resolve, LOOK_AROUND_PAUSE))
    }
  }

  /** Whoever has said its name stays. */
  #turnAway(line: PeerLine): void {
    if (this.#strangers.delete(line)) line.close()
  }

  #introduceLine(line: PeerLine, { type, playerId }: WireRecord): string | null {
    const isName = typeof playerId === 'string' && playerId.length > 0 && playerId.length <= 64
    if (type !== 'join' || !isName || playerId === this.playerId || this.#players.has(playerId)) return null
    this.#strangers.delete(line)
    this.#players.set(playerId, line)
    return playerId
  }

  #lose(playerId: string): void {
    this.#players.delete(playerId)
    this.peerGone(playerId)
  }

  protected sendToHost(record: WireRecord): void {
    this.#host?.send(JSON.stringify([record]))
  }

  protected sendToPeer(playerId: string, record: WireRecord): void {
    this.#players.get(playerId)?.send(JSON.stringify([record]))
  }

  /** Poses go to everybody alike: players know their own. So they are written once, and a background window can do it. */
  protected broadcastToAllPeers(record: WireRecord, except?: string): void {
    if (isReplaced(record)) {
      this.#poses.push(record)
      if (performance.now() - this.#lastPoses >= POSES_TOGETHER) this.#sendPoses()
    } else {
      const text = JSON.stringify([record])
      for (const [playerId, line] of this.#players) if (playerId !== except) line.send(text)
    }
  }

  #sendPoses(): void {
    const text = JSON.stringify(this.#poses)
    for (const line of this.#players.values()) if (!line.isCrowded) line.send(text)
    this.#poses = []
    this.#lastPoses = performance.now()
  }

  protected disconnectPeer(playerId: string): void {
    this.#players.get(playerId)?.close()
    this.#lose(playerId)
  }

  protected async leaveTransportLobby(): Promise<void> {
    removeEventListener('pagehide', this.#endWithPage)
    this.#host?.close()
    this.#host = null
    for (const line of [...this.#players.values(), ...this.#strangers]) line.close()
    this.#players.clear()
    this.#strangers.clear()
    const peer = this.#peer
    this.#peer = null
    peer?.destroy()
  }
}

/** Is anybody there? */
function answers(peer: Peer, name: string): Promise<boolean> {
  const line = peer.connect(name, { reliable: true, serialization: 'raw' })
  return new Promise((resolve) => {
    line.on('open', () => {
      line.close()
      resolve(true)
    })
    setTimeout(resolve, LOOK_AROUND_PAUSE, false)
  })
}

/** Whichever comes first: what is waited for, an error of the peer, or the end of patience. */
function settle(peer: Peer, tooLate: string, listen: (resolve: () => void) => void): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(i18n.global.t(tooLate))), WEBRTC_CONNECT_TIMEOUT)
    const fail = (error: Error & { type?: string }) => {
      clearTimeout(timer)
      reject(new Error(refusalText(error, 'multiplayer.connectionError'), { cause: error.type }))
    }
    peer.once('error', fail)
    listen(() => {
      clearTimeout(timer)
      peer.off('error', fail)
      resolve()
    })
  })
}
