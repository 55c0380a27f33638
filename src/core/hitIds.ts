// Ids of hits, "local:0", "local:1"… They are unique among all players of a session.

let session = 'local'
let count = 0

/** Starts new ids that begin with `id`. Multiplayer games pass the player's id. Later single-player games keep it. */
export function setHitIdSession(id: string): void {
  session = id
  count = 0
}

export const nextHitId = (): string => `${session}:${count++}`
