/*
 * Drops pigeons in two passes: the first marks all that leave as inactive, the second relies on
 * those marks to clean up the rest, in whatever order they are listed.
 */
import { leaveFormation } from './formations'
import type { Pigeon } from './Pigeon'

/** Removes pigeons from the list of all pigeons, together with all references that others hold to them. */
export function forgetPigeons(leaving: readonly Pigeon[], all: Pigeon[]): void {
  for (const pigeon of leaving) {
    leaveFormation(pigeon)
    pigeon.userData.isActive = false
    pigeon.userData.flockTarget = null
    pigeon.userData.neighbors.length = 0
  }
  // Compacts in place because others share this array. Writing never overtakes reading: if B
  // leaves [A, B, C], C moves to index 1 and the length becomes 2.
  let kept = 0
  for (const pigeon of all) {
    const state = pigeon.userData
    if (!state.isActive) continue
    all[kept++] = pigeon
    if (state.flockTarget && !state.flockTarget.userData.isActive) state.flockTarget = null
    dropInactive(state.neighbors)
  }
  all.length = kept
}

function dropInactive(pigeons: Pigeon[]): void {
  let kept = 0
  for (const pigeon of pigeons) if (pigeon.userData.isActive) pigeons[kept++] = pigeon
  if (kept < pigeons.length) pigeons.length = kept
}
