// Ids of hits, "local:0", "local:1"… They are unique among all players of a session.

let session = 'local'
let count = 0

/** Makes all further hit ids begin with `id`, also in later single-player games. Sessions pass the player's id. */
export function setHitIdSession(id: string): void {
  session = id
  count = 0
}

export const nextHitId = (): string => `${session}:${count++}`
