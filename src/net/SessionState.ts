import type { CityId } from '@/core/cities/types'
import type { SectionHitRecord } from '@/core/GridCoverage'
import type { FromHost, GameMode, Landmark, Pose } from './messages'
import { RecentIds } from './RecentIds'

type Callback<Message extends unknown[]> = ((...message: Message) => void) | null
type MessageCallback<Type extends keyof FromHost> = Callback<[message: FromHost[Type]]>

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
  onPlayerJoined: MessageCallback<'playerJoined'> = null
  onPlayerLeft: MessageCallback<'playerLeft'> = null
  onPlayerMoved: MessageCallback<'playerMoved'> = null
  onPlayerCooed: MessageCallback<'playerCooed'> = null
  /** Anybody's hit, this player's own too. */
  onPigeonHit: MessageCallback<'pigeonHit'> = null
  onScoreUpdate: MessageCallback<'scoreUpdate'> = null
  onSoulmateUpdate: MessageCallback<'soulmateUpdate'> = null
  onSoulmateFound: MessageCallback<'soulmateFound'> = null
  onGridHitDataSync: MessageCallback<'gridHitDataSync'> = null
  onRecentHitsSync: MessageCallback<'recentHitsSync'> = null
  onPlayerFound: MessageCallback<'playerFound'> = null
  onLandmarkDiscovered: MessageCallback<'landmarkDiscovered'> = null

  // For the screens.
  onGameStart: Callback<[]> = null
  onError: Callback<[error: Error]> = null
  onDisconnected: Callback<[reason: EndReason]> = null
  /** The line is broken, or the host has gone: until `onHostMigrated` nobody is heard, or a waiting game can't be joined. */
  onHostMigrating: Callback<[]> = null
  onHostMigrated: Callback<[]> = null
}
