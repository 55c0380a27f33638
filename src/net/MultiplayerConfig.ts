/** Times in milliseconds, distances in world units. */
export const MultiplayerConfig = {
  /** Nobody tells more often where a player is. */
  POSITION_SYNC_INTERVAL: 50,
  SOULMATE_SYNC_INTERVAL: 100,
  /** Pigeons that others hit turn here too, when the player is so near. */
  LIVE_HIT_RADIUS: 200,
  RECENT_HITS_TTL: 120_000,
  RECENT_HITS_PER_GRID: 20,
  /** The host among them. */
  MAX_PLAYERS: 8,
} as const
