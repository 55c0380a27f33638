import type { WorldFrame } from '@/core/tileMaths'
import type { GameStore } from '@/state/store'
import type { WorldConfig } from '@/state/worldConfig'
import type { CityGrid } from '@/world/CityGrid'

// What the flight needs of the rest of the game. What it needs of the input devices is in controls.ts.

export type FlightStore = Pick<GameStore, 'activeSkin' | 'recordBarrelRoll'>

export type FlightWorld = Pick<WorldConfig, 'world' | 'heightmapNamespace' | keyof WorldFrame>

export type SolidCity = Pick<
  CityGrid,
  'forcefieldConfig' | 'getNearbyBuildingForcefields' | 'getBuildingForcefieldYOffset'
> &
  Partial<Pick<CityGrid, 'getNearestRoofAnchor' | 'getRoofSwoopY'>>

export interface Heightmaps {
  hasHeightmap(tile: string, namespace: string): boolean
  sampleHeightmapWorldWithConfig(x: number, z: number, world: FlightWorld): number
}
