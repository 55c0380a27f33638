import type { Vec3 } from '@/core/cities/values'
import { findEachOtherProximityRule } from '@/net/findRule'
import type { Pigeon } from '../pigeons/Pigeon'
import type { CooEffect } from './CooEffect'

/** Pigeons nearer to the camera than this are seen to jump. */
const WATCHED = 40

/** By player id. */
export type OtherPlayers = ReadonlyMap<string, Vec3>

/** Whom the coo has reached, when players look for one another: in a ball, not along its way. */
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
 * Another player hit a pigeon there. Everybody's pigeons fly elsewhere, so the nearest of ours stands in for it, if we can
 * one that nobody is looking at. Never the soulmate, which could not be found any more.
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
