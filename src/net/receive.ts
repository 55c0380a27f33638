import { windSystem } from '@/core/wind'
import { MultiplayerConfig } from './MultiplayerConfig'
import type { FromHost } from './messages'
import type { SessionState } from './SessionState'

interface Session extends SessionState {
  setCity(city: FromHost['hostSettings']['city']): void
  registerPlayer(playerId: string): void
  unregisterPlayer(playerId: string): void
  freezeDisplayNames(): void
}

type Handlers = { [Type in keyof FromHost]?: (session: Session, message: FromHost[Type]) => void }

/** Applies each message of the host to the session, and calls the callback for it. */
export const HANDLERS: Handlers = {
  playerJoined(session, message) {
    const { playerId, position } = message
    const { remotePlayers } = session
    const isOneTooMany = !remotePlayers.has(playerId) && remotePlayers.size >= MultiplayerConfig.MAX_PLAYERS - 1
    if (playerId === session.playerId || isOneTooMany) return
    session.registerPlayer(playerId)
    session.remotePlayers.set(playerId, { ...position, rotation: 0, seq: 0, landed: false, alt: 0 })
    session.onPlayerJoined?.(message)
  },

  playerLeft(session, message) {
    const { playerId } = message
    session.remotePlayers.delete(playerId)
    session.scores.delete(playerId)
    session.onPlayerLeft?.(message)
    session.unregisterPlayer(playerId) // last, because the callback may ask for the player's name
  },

  playerMoved(session, message) {
    const { playerId, ...pose } = message
    const known = session.remotePlayers.get(playerId)
    if (!known || pose.seq <= known.seq) return
    session.remotePlayers.set(playerId, pose)
    session.onPlayerMoved?.(message)
  },

  playerCooed(session, message) {
    if (message.playerId !== session.playerId) session.onPlayerCooed?.(message)
  },

  pigeonHit(session, message) {
    const { hitId, gridKey, totalPigeons, pigeonsHit } = message
    session.seenHitIds.remember(hitId)
    session.gridHitData.set(gridKey, { totalPigeons, pigeonsHit })
    session.onPigeonHit?.(message)
  },

  scoreUpdate(session, message) {
    if (!session.knownPlayerIds.has(message.playerId)) return
    session.scores.set(message.playerId, message.score)
    session.onScoreUpdate?.(message)
  },

  soulmateUpdate(session, message) {
    session.soulmate = message
    session.onSoulmateUpdate?.(message)
  },

  soulmateFound: (session, message) => session.onSoulmateFound?.(message),

  gridHitDataSync(session, message) {
    for (const [gridKey, section] of Object.entries(message.data)) session.gridHitData.set(gridKey, section)
    session.onGridHitDataSync?.(message)
  },

  recentHitsSync: (session, message) => session.onRecentHitsSync?.(message),

  playerFound(session, message) {
    session.find = message
    session.onPlayerFound?.(message)
  },

  landmarkDiscovered(session, message) {
    session.landmarks.set(message.osmRef, message)
    session.onLandmarkDiscovered?.(message)
  },

  hostSettings(session, { city, gameMode, windSeed, windElapsed }) {
    session.gameMode = gameMode
    session.setCity(city)
    windSystem.syncToSession(windSeed, windElapsed)
  },

  gameStart(session) {
    session._gameStarted = true
    session.freezeDisplayNames()
    session.onGameStart?.()
  },
}
