import type { CityId } from '@/core/cities/types'
import type { SectionHitRecord } from '@/core/GridCoverage'
import type { FromHost, GameMode, Landmark, Pose } from './messages'
import { RecentIds } from './RecentIds'

type Slot<Message extends unknown[]> = ((...message: Message) => void) | null
type Told<Type extends keyof FromHost> = Slot<[message: FromHost[Type]]>

/** Why a session has ended. */
export type EndReason =
  'lobby-full' | 'game-in-progress' | 'join-rejected' | 'host-disconnected' | 'migration-failed' | 'normal' | 'error'

/** What a player knows of a game with others, and whom the session tells of it. */
export class SessionState {
  isConnected = false
  /** This player has opened the game, or taken it over. */
  isHost = false
  /** As the others know this player. It stays the same when the host changes. */
  playerId: string | null = null
  /** What others type to join. */
  roomId: string | null = null
  city: CityId | null = null
  gameMode: GameMode = 'soulmate'
  /** Everybody flies. It stays true when the host changes. */
  _gameStarted = false

  /** Everybody, this player too. */
  readonly knownPlayerIds = new Set<string>()
  /** "Player 2" stays player 2, whoever leaves. */
  readonly _frozenNames = new Map<string, number>()
  /** The others, as they were last reported. */
  readonly remotePlayers = new Map<string, Pose>()
  /** Counts the moves and coos of this player. It only ever rises. */
  seq = 0
  /** The last one sent. */
  ownPose: Pose | null = null

  // What has happened so far. A game that begins late hears of it, and a new host goes on from it.
  readonly scores = new Map<string, number>()
  readonly gridHitData = new Map<string, SectionHitRecord>()
  readonly landmarks = new Map<string, Landmark>()
  readonly seenHitIds = new RecentIds(2000)
  soulmate: FromHost['soulmateUpdate'] | null = null
  /** Two who looked for one another have met. */
  find: FromHost['playerFound'] | null = null

  // For the game. An owner fills, replaces and empties them at any time.
  onPlayerJoined: Told<'playerJoined'> = null
  onPlayerLeft: Told<'playerLeft'> = null
  onPlayerMoved: Told<'playerMoved'> = null
  onPlayerCooed: Told<'playerCooed'> = null
  /** Anybody's hit, this player's own too. */
  onPigeonHit: Told<'pigeonHit'> = null
  onScoreUpdate: Told<'scoreUpdate'> = null
  onSoulmateUpdate: Told<'soulmateUpdate'> = null
  onSoulmateFound: Told<'soulmateFound'> = null
  onGridHitDataSync: Told<'gridHitDataSync'> = null
  onRecentHitsSync: Told<'recentHitsSync'> = null
  onPlayerFound: Told<'playerFound'> = null
  onLandmarkDiscovered: Told<'landmarkDiscovered'> = null

  // For the screens.
  onGameStart: Slot<[]> = null
  onError: Slot<[error: Error]> = null
  onDisconnected: Slot<[reason: EndReason]> = null
  /** The line is broken, or the host has gone: until `onHostMigrated` nobody is heard, or a waiting game can't be joined. */
  onHostMigrating: Slot<[]> = null
  onHostMigrated: Slot<[]> = null
}
