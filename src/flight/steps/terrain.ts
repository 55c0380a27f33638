/*
 * Keeps a flying bird at its height above hilly ground and pitches it with the slope.
 * standOnTerrain gives the smoothed height and both averages the same value, so followTerrain
 * starts without a jump or a false slope. followTerrain then smooths the sampled height, lets
 * followSlope turn it into a pitch, moves the bird by a limited step and adds the pitch to the
 * frame. Without runtime displacement both leave the bird alone, and the ground counts as height
 * 0.
 */
import { MathUtils } from 'three'
import { tileKeyAt } from '@/core/tileMaths'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'
import type { FlightWorld, Heightmaps } from '../neighbours'

const { clamp, lerp } = MathUtils

interface Hills {
  readonly useRuntimeDisplacement: boolean // whether the city has hills
  readonly heightmapManager: Heightmaps | null
  readonly worldConfig: FlightWorld
}

export type Terrain = Hills &
  Pick<
    FlightState,
    'smoothedTerrainHeight' | 'terrainHeightFast' | 'terrainHeightSlow' | 'smoothedSlopePitch' | '_cachedSlopePitch'
  > & { getTerrainHeightAt(x: number, z: number): number }

export function terrainHeight(
  { useRuntimeDisplacement, heightmapManager, worldConfig }: Hills,
  x: number,
  z: number,
): number {
  if (!useRuntimeDisplacement || !heightmapManager) return 0
  return heightmapManager.sampleHeightmapWorldWithConfig(x, z, worldConfig)
}

/** Lifts a bird that was just placed above the hills at its position. */
export function standOnTerrain(flight: Terrain, { position }: PlayerObject): void {
  if (!flight.useRuntimeDisplacement) return
  const height = flight.getTerrainHeightAt(position.x, position.z)
  position.y += height
  flight.smoothedTerrainHeight = flight.terrainHeightFast = flight.terrainHeightSlow = height
  flight.smoothedSlopePitch = flight._cachedSlopePitch = 0
}

/** Keeps the bird above hills; rising ground lifts its nose. */
export function followTerrain(flight: Terrain, bird: PlayerObject, frame: FlightFrame): void {
  if (!flight.useRuntimeDisplacement) return
  const { x, z } = bird.position
  // Where no heightmap covers the spot, the last smoothed height is held and the pitch is dropped.
  // If no height was ever known, the bird goes straight to its base height, with no limit on the
  // step.
  if (hasTerrainAt(flight, x, z)) {
    const height = flight.getTerrainHeightAt(x, z)
    // A first height is taken whole; later ones count 8% per call, so a rise from 10 to 20 gives
    // 10.8 at first.
    flight.smoothedTerrainHeight = lerp(flight.smoothedTerrainHeight ?? height, height, 0.08)
    followSlope(flight, flight.smoothedTerrainHeight, bird.velocity.z)
  } else if (flight.smoothedTerrainHeight !== null) {
    flight.smoothedSlopePitch = lerp(flight.smoothedSlopePitch, 0, 0.05)
    flight._cachedSlopePitch = 0
  } else {
    bird.position.y = bird.userData.baseHeight
    return
  }
  const gap = bird.userData.baseHeight + flight.smoothedTerrainHeight - bird.position.y
  // With a dt of 1/60 the bird moves at most 0.01 up or down, however large the gap.
  bird.position.y += clamp(gap, -0.6 * frame.dt, 0.6 * frame.dt)
  frame.pitch += flight._cachedSlopePitch
}

function hasTerrainAt({ worldConfig, heightmapManager }: Hills, x: number, z: number): boolean {
  // The negated test also turns away a tile size of NaN, which `tileSize <= 0` would let through.
  if (!heightmapManager || !(worldConfig.tileSize > 0)) return false
  return heightmapManager.hasHeightmap(tileKeyAt(worldConfig, x, z), worldConfig.heightmapNamespace)
}

/** Estimates the slope from how far a fast average of the ground's height is ahead of a slow one. */
function followSlope(flight: Terrain, height: number, speed: number): void {
  // At low speed the averages stand still and the applied pitch drops to 0 at once, while the
  // smoothed one fades.
  if (Math.abs(speed) < 5) {
    flight.smoothedSlopePitch = lerp(flight.smoothedSlopePitch, 0, 0.05)
    flight._cachedSlopePitch = 0
    return
  }
  flight.terrainHeightFast = lerp(flight.terrainHeightFast ?? height, height, 0.02)
  flight.terrainHeightSlow = lerp(flight.terrainHeightSlow ?? height, height, 0.0015)
  // Rising ground puts the fast average ahead, so the slope is negative, which lifts the nose: 60
  // ahead gives -0.06 rad. The limit, about 0.13 rad, is reached at 131.
  const slope = clamp((flight.terrainHeightSlow - flight.terrainHeightFast) * 0.001, -Math.PI / 24, Math.PI / 24)
  flight.smoothedSlopePitch = lerp(flight.smoothedSlopePitch, slope, 0.03)
  // Pitches under 0.004 rad are not applied, but the smoothed value is kept so that it can grow
  // past that threshold.
  flight._cachedSlopePitch = Math.abs(flight.smoothedSlopePitch) < 0.004 ? 0 : flight.smoothedSlopePitch
}
