import type { Vec3 } from '@/core/cities/values'
import { findEachOtherProximityRule } from '@/net/findRule'
import type { Pigeon } from '../pigeons/Pigeon'
import type { CooEffect } from './CooEffect'

/** Distance from the camera within which the player would see a pigeon jump. */
const WATCHED = 40

/** Positions of other players, by player id. */
export type OtherPlayers = ReadonlyMap<string, Vec3>

/** Id of a player whom the coo reaches from its current position, in a game whose players look for one another. */
export function findPlayer({ position, reach }: CooEffect, finder: Vec3, players: OtherPlayers): string | null {
  for (const [id, target] of players) {
    const isHeard = position.distanceToSquared(target) <= reach ** 2
    if (isHeard && findEachOtherProximityRule({ finder, target, cooPosition: position })) return id
  }
  return null
}

export function nearestPlayer(bird: Vec3, players: OtherPlayers): Vec3 | null {
  let nearest: Vec3 | null = null
  let least = Number.POSITIVE_INFINITY
  for (const player of players.values()) {
    const distance = (player.x - bird.x) ** 2 + (player.z - bird.z) ** 2
    if (distance >= least) continue
    nearest = player
    least = distance
  }
  return nearest
}

/**
 * Chooses the pigeon that shows a hit by another player at `place`, since pigeons fly elsewhere in each player's game.
 * It is the nearest one, if possible far from the camera, and never the soulmate, which could not be found any more.
 */
export function standInFor(place: Vec3, pigeons: readonly Pigeon[], viewer: Vec3): Pigeon | null {
  let best: Pigeon | null = null
  let least = Number.POSITIVE_INFINITY
  for (const pigeon of pigeons) {
    if (pigeon.userData.isHit || pigeon.userData.isSoulmate) continue
    const isWatched = pigeon.position.distanceToSquared(viewer) < WATCHED ** 2
    const score = pigeon.position.distanceToSquared(place) + (isWatched ? 1e9 : 0)
    if (score >= least) continue
    best = pigeon
    least = score
  }
  return best
}
