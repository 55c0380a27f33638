/*
 * Plugs Steam lobbies and P2P packets into the transport methods of `P2PNetworkManager`. Creating
 * or joining a lobby records the host's id and starts a timer that drains incoming packets, and
 * those that pass the checks go to the inherited `handlePeerMessage`. Lobby events maintain two
 * sets of ids, present peers and departed players, which decide who gets broadcasts and whose
 * packets are dropped. When the host leaves a running game, the lobby's next owner takes over.
 * Leaving the lobby stops the timer and clears this state.
 */
import { desktopShell } from '@/host/desktopShell'
import type { SteamLobbies } from '@/host/steam'
import { i18n } from '@/i18n/i18n'
import { MultiplayerConfig } from '../MultiplayerConfig'
import { isWireRecord, readGame, type WireRecord } from '../messages'
import { P2PNetworkManager } from './P2PNetworkManager'
import { readLobbyId, steamLobbyIdToRoomCode } from './steamRoomCode'

const STEAM_POLL_INTERVAL = 1000 / 60 // ms
const STEAM_SEND_UNRELIABLE = 0
const STEAM_SEND_RELIABLE = 2
/** Types of messages that are sent unreliably. The next one of the type replaces a lost one. */
const REPLACEABLE = new Set(['playerMove', 'playerMoved', 'soulmateUpdate'])

/**
 * Bits of a lobby change. A state comes as a number or as a name in any case: "Left" gives 2, and
 * an unknown name gives 0, which `handleLobbyChatUpdate` ignores.
 */
const STATE_FLAGS: Readonly<Record<string, number>> = { entered: 1, left: 2, disconnected: 4, kicked: 8, banned: 16 }
const flagsOf = (state: number | string) =>
  typeof state === 'number' ? state : (STATE_FLAGS[state.toLowerCase()] ?? 0)

const localizedError = (key: string) => new Error(i18n.global.t(`multiplayer.${key}`))

/** A game in a Steam lobby, hosted by the lobby's owner. Steam carries the messages and chooses the next owner. */
export class SteamNetworkManager extends P2PNetworkManager {
  readonly steam: SteamLobbies | undefined = desktopShell()?.steam
  lobbyId: string | null = null
  /** Steam id of the host. Steam ids are also the players' ids. */
  hostSteamId: string | null = null
  readonly peerSteamIds = new Set<string>()
  /** Ids of players who have left the lobby. Their messages are ignored until they enter again. */
  readonly _departedSteamIds = new Set<string>()
  #poll: ReturnType<typeof setInterval> | undefined
  #isDraining = false
  /**
   * What the subscription returned, kept because `dispose` needs it to unsubscribe.
   */
  readonly #changes: unknown

  constructor() {
    super()
    this.#changes = this.steam?.onLobbyChatUpdate((change) => this.handleLobbyChatUpdate(change))
    if (!this.steam) console.warn('[SteamNet] Steam API not available — multiplayer will not work')
  }

  /**
   * Throws a localized error without Steam, so creating or joining fails with a message for the
   * player. Code that may run without Steam uses `this.steam?.` instead.
   */
  get #lobbies(): SteamLobbies {
    if (!this.steam) throw localizedError('steamMissing')
    return this.steam
  }

  protected async generatePlayerId(): Promise<string> {
    const { success, steamId } = await this.#lobbies.getSteamId()
    if (!success || !steamId) throw localizedError('steamNoId')
    return steamId
  }

  protected async createTransportLobby(): Promise<string> {
    const steam = this.#lobbies
    const { MAX_PLAYERS } = MultiplayerConfig
    const { success, lobbyId, error } = await steam.createLobby({ lobbyType: 2, maxMembers: MAX_PLAYERS })
    if (!success) throw error ? new Error(error) : localizedError('steamNotCreated')
    // The id stays a string of digits, since 64-bit Steam ids exceed the integers that a number
    // holds exactly.
    if (!/^\d+$/.test(lobbyId ?? '')) throw localizedError('steamNoLobby')
    const joinCode = steamLobbyIdToRoomCode(lobbyId ?? '')
    this.#enter(lobbyId, this.playerId)
    // `joinTransportLobby` reads `city` and `gameMode` back under these same keys.
    const told = { city: this.city ?? '', gameMode: this.gameMode, joinCode }
    for (const [key, value] of Object.entries(told)) await steam.lobbySetData({ lobbyId: lobbyId ?? '', key, value })
    return joinCode
  }

  protected async joinTransportLobby(code: string): Promise<string> {
    const steam = this.#lobbies
    const lobbyId = readLobbyId(code)
    const { success, error } = await steam.joinLobby({ lobbyId })
    if (!success) throw error ? new Error(error) : localizedError('steamNotJoined')
    const owner = await steam.lobbyGetOwner({ lobbyId })
    if (!owner.success || !owner.ownerId) throw localizedError('steamNoHost')
    this.#enter(lobbyId, owner.ownerId)
    const [city, gameMode] = await Promise.all(['city', 'gameMode'].map((key) => steam.lobbyGetData({ lobbyId, key })))
    // Lobby data is plain text, so it goes through `readGame` first. Without a result, the current
    // city and mode stay as they are.
    const game = readGame({ city: city.value, gameMode: gameMode.value })
    if (game) {
      this.gameMode = game.gameMode
      this.setCity(game.city)
    }
    return steamLobbyIdToRoomCode(lobbyId)
  }

  #enter(lobbyId: string | undefined, hostSteamId: string | null): void {
    this.lobbyId = lobbyId ?? null
    this.hostSteamId = hostSteamId
    // Stops an earlier timer, so that entering again never leaves two polls running.
    clearInterval(this.#poll)
    this.#poll = setInterval(() => void this.drainP2PPackets(), STEAM_POLL_INTERVAL)
  }

  protected sendToHost(record: WireRecord): void {
    if (this.hostSteamId) this.#send(this.hostSteamId, record)
  }

  protected sendToPeer(steamId: string, record: WireRecord): void {
    this.#send(steamId, record)
  }

  protected broadcastToAllPeers(record: WireRecord, except?: string): void {
    for (const steamId of this.peerSteamIds) if (steamId !== except) this.#send(steamId, record)
  }

  #send(steamId: string, data: WireRecord): void {
    // Positions and similar updates may get lost, as the next one replaces them. Any other type
    // must arrive, so a new type is reliable unless it is added to `REPLACEABLE`.
    const sendType = REPLACEABLE.has(data.type) ? STEAM_SEND_UNRELIABLE : STEAM_SEND_RELIABLE
    this.steam?.sendP2P({ steamId, data, sendType }).catch((error) => console.warn('[Steam P2P] Send error:', error))
  }

  /** Does nothing: a refused player leaves the lobby by itself. */
  protected disconnectPeer(): void {}

  /** Handles all messages that have arrived. Does nothing while an earlier call is still running. */
  async drainP2PPackets(): Promise<void> {
    // The timer fires about every 17 ms whether or not the last drain has finished, so overlapping
    // calls return here. The `finally` below resets the flag even after an error; otherwise no
    // packet would ever be read again.
    if (!this.steam || this.#isDraining) return
    this.#isDraining = true
    try {
      const { success, packets = [] } = await this.steam.drainP2P()
      if (success) for (const { steamId, data } of packets) this.#read(steamId, data)
    } catch (error) {
      console.warn('[Steam P2P] Drain error:', error)
    } finally {
      this.#isDraining = false
    }
  }

  #read(steamId: string, data: unknown): void {
    if (!steamId || !isWireRecord(data) || this._departedSteamIds.has(steamId)) return
    // Players who are not hosting listen to the host alone.
    if (!this.hostAuthority && steamId !== this.hostSteamId) return
    this.peerSteamIds.add(steamId) // a player's first message may arrive before the event of its entry
    // Caught for each packet, so that one failing message doesn't discard the rest of the batch.
    try {
      this.handlePeerMessage(steamId, data)
    } catch (error) {
      console.warn('[Steam P2P] Packet handling error:', error)
    }
  }

  /** Handles the lobby's event that a player has entered or left. */
  handleLobbyChatUpdate({ changedId, state }: { changedId: string; state: number | string }): void {
    if (!changedId || changedId === this.playerId) return
    const flags = flagsOf(state)
    if (flags & STATE_FLAGS.entered) {
      this._departedSteamIds.delete(changedId)
      this.peerSteamIds.add(changedId)
      this.steam
        ?.acceptP2P({ steamId: changedId })
        .catch((error) => console.warn('[SteamNet] acceptP2P failed for', changedId, ':', error))
    } else if (flags) {
      // Packets still queued from this player would otherwise put the id back into `peerSteamIds`
      // through `#read`.
      this._departedSteamIds.add(changedId)
      this.peerSteamIds.delete(changedId)
      if (this.hostAuthority) this.peerGone(changedId)
      else if (changedId === this.hostSteamId) void this.migrateHost()
    }
  }

  /** Continues the game under the lobby's next owner, whom Steam chooses. Nobody has to join again. */
  protected override async migrateHost(): Promise<void> {
    // Copied first, because `hostSteamId` is replaced below while the departed host's id is still
    // needed.
    const { hostSteamId: departedId, lobbyId } = this
    if (!this._gameStarted || !departedId || !lobbyId) return super.migrateHost()
    await this.changeHost(async () => {
      // Taken before the lookup of the owner, so it holds the game as it was when the host left.
      const snapshot = this.snapshotWithout(departedId)
      this.apply('playerLeft', { playerId: departedId })
      const owner = await this.steam?.lobbyGetOwner({ lobbyId })
      if (!owner?.success || !owner.ownerId) throw localizedError('steamNoHost')
      this.hostSteamId = owner.ownerId
      // Just the new owner starts hosting. For the others, the new `hostSteamId` is enough: they
      // send to that player and accept its packets from now on.
      if (owner.ownerId === this.playerId && snapshot) this.startHosting(snapshot)
    })
  }

  protected async leaveTransportLobby(): Promise<void> {
    // Kept for the last step, since the fields are cleared before waiting for Steam. Meanwhile
    // `sendToHost` and broadcasts reach nobody.
    const { lobbyId } = this
    clearInterval(this.#poll)
    this.lobbyId = this.hostSteamId = null
    this.peerSteamIds.clear()
    this._departedSteamIds.clear()
    if (lobbyId) await this.steam?.leaveLobby({ lobbyId })
  }

  override dispose(): void {
    super.dispose()
    this.steam?.offLobbyChatUpdate?.(this.#changes)
  }
}
