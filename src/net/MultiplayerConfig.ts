/** Times in milliseconds, distances in world units. */
export const MultiplayerConfig = {
  /** Shortest time between two updates of a player's position. */
  POSITION_SYNC_INTERVAL: 50,
  SOULMATE_SYNC_INTERVAL: 100,
  /** Pigeons that others hit are marked in this player's game too when they are nearer than this. */
  LIVE_HIT_RADIUS: 200,
  RECENT_HITS_TTL: 120_000,
  RECENT_HITS_PER_GRID: 20,
  /** Players in one game, including the host. */
  MAX_PLAYERS: 8,
} as const
