import type { CityId } from '@/core/cities/types'
import type { SectionHitRecord } from '@/core/GridCoverage'
import type { FromHost, GameMode, Landmark, Pose } from './messages'
import { RecentIds } from './RecentIds'

type Callback<Message extends unknown[]> = ((...message: Message) => void) | null
type MessageCallback<Type extends keyof FromHost> = Callback<[message: FromHost[Type]]>

/** Why a session has ended. */
export type EndReason =
  'lobby-full' | 'game-in-progress' | 'join-rejected' | 'host-disconnected' | 'migration-failed' | 'normal' | 'error'

/** What one player knows of a multiplayer game, and the callbacks that report changes to the game and the screens. */
export class SessionState {
  isConnected = false
  /** Whether this player hosts: it created the game, or took over from an earlier host. */
  isHost = false
  /** This player's id in the session. It stays the same when the host changes. */
  playerId: string | null = null
  /** The code that others type to join. */
  roomId: string | null = null
  city: CityId | null = null
  gameMode: GameMode = 'soulmate'
  /** Whether the players have left the lobby and fly. Stays true when the host changes. */
  _gameStarted = false

  /** Ids of all players, including this one. */
  readonly knownPlayerIds = new Set<string>()
  /** Numbers in the players' names ("Player 2") by player id, fixed when the game starts. */
  readonly _frozenNames = new Map<string, number>()
  /** Last known poses of the other players, by player id. */
  readonly remotePlayers = new Map<string, Pose>()
  /** Sequence number of the last move or coo that this player sent. It never falls, even when the host changes. */
  seq = 0
  /** The pose that this player sent last. */
  ownPose: Pose | null = null

  // The progress of the game. `flushPendingEvents` repeats it to a game that has just loaded, and a new host continues
  // from it.
  readonly scores = new Map<string, number>()
  readonly gridHitData = new Map<string, SectionHitRecord>()
  readonly landmarks = new Map<string, Landmark>()
  readonly seenHitIds = new RecentIds(2000)
  soulmate: FromHost['soulmateUpdate'] | null = null
  /** The meeting that ended a find-each-other game. Null until then. */
  find: FromHost['playerFound'] | null = null

  // Callbacks for the game. They may be set, replaced or cleared at any time.
  onPlayerJoined: MessageCallback<'playerJoined'> = null
  onPlayerLeft: MessageCallback<'playerLeft'> = null
  onPlayerMoved: MessageCallback<'playerMoved'> = null
  onPlayerCooed: MessageCallback<'playerCooed'> = null
  /** Reports every counted hit, including this player's own. */
  onPigeonHit: MessageCallback<'pigeonHit'> = null
  onScoreUpdate: MessageCallback<'scoreUpdate'> = null
  onSoulmateUpdate: MessageCallback<'soulmateUpdate'> = null
  onSoulmateFound: MessageCallback<'soulmateFound'> = null
  onGridHitDataSync: MessageCallback<'gridHitDataSync'> = null
  onRecentHitsSync: MessageCallback<'recentHitsSync'> = null
  onPlayerFound: MessageCallback<'playerFound'> = null
  onLandmarkDiscovered: MessageCallback<'landmarkDiscovered'> = null

  // Callbacks for the screens.
  onGameStart: Callback<[]> = null
  onError: Callback<[error: Error]> = null
  onDisconnected: Callback<[reason: EndReason]> = null
  /**
   * Called when the connection to the host is lost, or the host has left. No messages arrive until `onHostMigrated` is
   * called. In a host's own lobby it means that nobody can join.
   */
  onHostMigrating: Callback<[]> = null
  onHostMigrated: Callback<[]> = null
}
