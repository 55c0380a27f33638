import type { Color, Object3D, Vector3 } from 'three'
import type { Vec3 } from '@/core/cities/values'

// What a game asks of the managers that its world may lack. Once a manager exists, its class takes the place of its
// interface in GameWorld.ts.

interface Manager {
  dispose(): void
}

export interface PickupEffectManager extends Manager {
  triggerEffect(place: Vector3, scale: number): void
  update(dt: number): void
}

export interface LandmarkEffectManager extends Manager {
  update(dt: number): void
}

export interface FeatherClueManager extends Manager {
  update(dt: number, bird: Object3D | null): void
}

export interface HeadwindEffectManager extends Manager {
  setHeadwindIntensity(intensity: number): void
  update(dt: number, bird: Vector3, heading: number, windAngle: number): void
}

export interface VolumetricClouds extends Manager {
  /** Given the section that the player was in at the last call. */
  checkCloudGridSectionTransition(player: Vector3, width: number, height: number, gx: number, gz: number): void
  setEnabled(enabled: boolean): void
  clearLoadedClouds(): void
  createCloudsForGridSection(gx: number, gz: number, width: number, height: number): void
}

export interface Stars extends Manager {
  setEnabled(enabled: boolean): void
  update(camera: Vector3, dt: number, fog: Color | null): void
}

export interface PlaneTrails extends Manager {
  update(camera: Vector3, dt: number, fog: Color | null): void
}

export interface EdgeBarrier extends Manager {
  setEnabled(enabled: boolean): void
  update(dt: number): void
}

export interface SoulmateDoveManager extends Manager {
  isSpawned(): boolean
  spawn(position: Vector3, heading: number): Promise<void>
  setDeltaTime(dt: number): void
  setWindBoost(effect: number, maxEffect: number): void
  update(bird: Vector3, heading: number): void
}

export interface RemotePlayerManager extends Manager {
  /** By their id: where they are shown. */
  readonly remotePlayers: ReadonlyMap<string, Vec3>
  citySwoopOffset: number
  setProximityScale(scale: number): void
  getMesh(playerId: string): Object3D | null
  /** Whitens a player who was found. */
  applyFoundVisual(playerId: string): void
  applyFoundVisualToMesh(bird: Object3D): void
  update(dt: number): void
}

/** Of a game with others. */
export interface NetworkManager {
  readonly playerId: string
  getDisplayName(playerId: string): string
}

/** Counts hits and score: here, or with the other players. */
export interface Authority extends Manager {
  sendPosition?(x: number, y: number, z: number, heading: number, landed: boolean, altitude: number): void
}
