// Every hit has a name of its own, among all players of a session: "local:0", "local:1"…

let session = 'local'
let count = 0

/** A network game names its session; games played alone go on counting under the last name. */
export function setHitIdSession(id: string): void {
  session = id
  count = 0
}

export const nextHitId = (): string => `${session}:${count++}`
