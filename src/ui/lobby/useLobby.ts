import { onScopeDispose, shallowReactive } from 'vue'
import type { CityId } from '@/core/cities/types'
import { i18n } from '@/i18n/i18n'
import type { GameMode } from '@/net/messages'
import type { NetworkManager } from '@/net/NetworkManager'
import { refusalText } from '@/net/refusal'
import type { EndReason } from '@/net/SessionState'
import { playReplyCooLoud } from '@/state/audio/AudioManager'
import { askToOpenAgain, isCodeMissing } from '@/ui/menu/askToOpenAgain'

/** A multiplayer game that is ready to begin. Whoever receives it has to dispose of its `networkManager`. */
export interface NetworkGame {
  networkManager: NetworkManager
  city: CityId
  gameMode: GameMode
}

export type LobbyMode = 'menu' | 'gameMode' | 'city' | 'created' | 'join' | 'joined' | 'mapBlocked'

interface LobbyOptions {
  createNetworkManager(code?: string): Promise<NetworkManager>
  canAccessCity(city: CityId): boolean
  /** Cities offered for multiplayer games. The generated one is not, because each player has a different one. */
  cities: readonly CityId[]
  /** City that is selected at first, if it can be played. */
  city: CityId
  onStart(game: NetworkGame): void
}

const { t } = i18n.global

/** Message of the error, or else the text with this key. */
const textOf = (error: unknown, key: string): string => (error instanceof Error && error.message) || t(key)

/**
 * State and actions of the lobby. The host opens a room and reads out its code, the others type it, and all start
 * together.
 */
export function useLobby({ createNetworkManager, canAccessCity, cities, city, onStart }: LobbyOptions) {
  /** Whether this device can play the city in a multiplayer game. */
  const canPlay = (city: CityId) => cities.includes(city) && canAccessCity(city)
  const view = shallowReactive({
    mode: 'menu' as LobbyMode,
    isConnecting: false,
    error: null as string | null,
    roomId: '',
    joinCode: '',
    playerCount: 1,
    gameMode: 'soulmate' as GameMode,
    city: canPlay(city) ? city : cities.find(canPlay),
    blockedCity: null as CityId | null,
  })
  /** The open session, until the game takes it over. Compare after every await: it may have been replaced. */
  let session: NetworkManager | null = null
  let attempts = 0

  function leaveSession() {
    attempts++
    if (!session) return
    session.onPlayerJoined = session.onPlayerLeft = null
    session.onDisconnected = session.onError = session.onGameStart = null
    session.onHostMigrating = session.onHostMigrated = null
    session.dispose()
    session = null
  }
  onScopeDispose(leaveSession)

  function show(mode: LobbyMode, error: string | null = null) {
    Object.assign(view, { mode, error, isConnecting: false })
  }

  function fail(error: string) {
    Object.assign(view, { error, isConnecting: false })
  }

  async function connect(enter: (own: NetworkManager) => Promise<void>, failure: string, code?: string) {
    if (view.isConnecting) return
    leaveSession()
    Object.assign(view, { error: null, isConnecting: true })
    const attempt = attempts
    let own: NetworkManager | null = null
    try {
      own = await createNetworkManager(code)
      if (attempt !== attempts) return own.dispose()
      session = own
      own.onError = (error) => fail(textOf(error, 'multiplayer.connectionError'))
      own.onHostMigrating = () => {
        view.error = t('multiplayer.reconnecting')
      }
      own.onHostMigrated = () => {
        view.error = null
      }
      await enter(own)
    } catch (error) {
      if (attempt !== attempts) return
      const isMissing = isCodeMissing(error)
      fail(isMissing ? t(failure) : textOf(error, failure))
      leaveSession()
      if (isMissing) askToOpenAgain(error)
    }
  }

  const disconnectText = (reason: EndReason) =>
    t(reason === 'host-disconnected' ? 'multiplayer.hostDisconnected' : 'multiplayer.disconnected')

  const createGame = () =>
    connect(async (own) => {
      const { city, gameMode } = view
      if (!city) return
      const countPlayers = () => {
        const count = own.remotePlayers.size + 1
        if (count > view.playerCount) playReplyCooLoud()
        view.playerCount = count
      }
      own.onPlayerJoined = own.onPlayerLeft = countPlayers
      own.onDisconnected = (reason) => {
        leaveSession() // players can't join by its code any more
        show('city', disconnectText(reason))
      }
      view.playerCount = 1
      const roomId = await own.createLobby({ city, gameMode })
      if (session !== own) return
      view.roomId = roomId
      show('created')
    }, 'multiplayer.failedCreate')

  function joinGame() {
    const code = view.joinCode.trim().toUpperCase()
    if (!code) return
    return connect(
      async (own) => {
        own.onDisconnected = (reason) => {
          const isRefused = reason === 'lobby-full' || reason === 'game-in-progress'
          leaveSession()
          show('join', isRefused ? refusalText({ type: reason }, 'multiplayer.failedJoin') : disconnectText(reason))
        }
        own.onGameStart = startGame
        await own.joinLobby(code)
        const city = session === own && (await own.waitForCity())
        if (session !== own) return
        if (city && !canPlay(city)) return blockMap(city)
        show('joined')
      },
      'multiplayer.failedJoin',
      code,
    )
  }

  /** Starts the game. The host's button calls it, and on the other devices the host's message. */
  async function startGame() {
    const own = session
    const city = await own?.waitForCity()
    if (!own || session !== own) return
    if (!city) {
      leaveSession()
      return fail(t('multiplayer.connectionError'))
    }
    if (!canPlay(city)) return blockMap(city)
    own.broadcastGameStart()
    session = null
    onStart({ networkManager: own, city, gameMode: own.gameMode })
  }

  function blockMap(city: CityId) {
    view.blockedCity = city
    leaveSession()
    show('mapBlocked')
  }

  /** Goes back by one screen. Returns false on the first one. */
  function goBack(): boolean {
    const { mode } = view
    if (mode === 'menu') return false
    if (mode === 'city')
      show('gameMode') // a room that is being opened stays open
    else {
      leaveSession()
      show('menu')
    }
    return true
  }

  return { view, canPlay, show, createGame, joinGame, startGame, goBack }
}
