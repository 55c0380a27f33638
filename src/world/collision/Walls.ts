import type { Mesh, Object3D } from 'three'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import type { CityGrid } from '../CityGrid'
import type { BuildingWalls, TileTurn } from '../features'
import type { BuildingForcefield } from './BuildingForcefield'
import { type BakedForcefields, decodeForcefields } from './bakedForcefields'
import { computeBuildingForcefields } from './extractForcefields'
import type { ForcefieldConfig } from './forcefieldConfig'
import { reportDifferences } from './parity'

type City = Pick<CityGrid, 'forcefields' | 'forcefieldConfig' | 'gridSections' | '_swoopOffset'>

/** Gives every tile its walls: from the file that was baked with it, else from its meshes. */
export class Walls implements BuildingWalls {
  constructor(readonly city: City) {}

  async rebuild(sectionKey: string, tile: Object3D, turn: TileTurn): Promise<readonly number[]> {
    const { forcefields, forcefieldConfig, gridSections } = this.city
    const { adaptiveGroundFog } = cityManager.getFogSettings()
    const lowest = adaptiveGroundFog?.enabled ? (adaptiveGroundFog.minBuildingHeight ?? 0) : Number.POSITIVE_INFINITY
    const tileKey = gridSections.get(sectionKey)?.tileKey
    if (!tileKey || (!forcefieldConfig.enabled && lowest === Number.POSITIVE_INFINITY)) {
      forcefields.clear(sectionKey)
      return []
    }
    const baked = await fetchForcefields(`${cityManager.getAssetPath('tiles')}optimized/${tileKey}`, forcefieldConfig)
    if (!(await turn())) return []
    if (baked && !CHECKS_BAKED) {
      this.#set(sectionKey, baked.circles)
      return baked.buildingHeights.filter((height) => height >= lowest)
    }
    if (!baked && isMobile()) {
      forcefields.clear(sectionKey)
      return []
    }
    const { circles, buildingHeights } = await computeBuildingForcefields({
      rootObject: tile,
      config: forcefieldConfig,
      forcefieldYOffset: this.city._swoopOffset,
      isBuildingMesh,
      collectHeights: lowest < Number.POSITIVE_INFINITY,
      minCollectHeight: lowest,
      yieldFn: turn,
    })
    if (!circles) return []
    if (baked) reportDifferences(sectionKey, baked.circles, circles)
    this.#set(sectionKey, baked?.circles ?? circles)
    return buildingHeights ?? []
  }

  clear(sectionKey: string): void {
    this.city.forcefields.clear(sectionKey)
  }

  dispose(): void {
    this.city.forcefields.clearAll()
  }

  #set(sectionKey: string, walls: readonly BuildingForcefield[]): void {
    this.city.forcefields.set(sectionKey, this.city.forcefieldConfig.enabled ? walls : [])
  }
}

/** Compares every baked file with what the tile's meshes give. */
const CHECKS_BAKED = new URLSearchParams(globalThis.location?.search).get('ffparity') === '1'

const isBuildingMesh = ({ visible, userData }: Mesh): boolean =>
  visible && !userData.isWater && userData.cityMaterialType === 'building'

/** `path` ends before "_forcefields.json". Null: there is no such file, or it can't be used. */
export async function fetchForcefields(path: string, config: ForcefieldConfig): Promise<BakedForcefields | null> {
  const text = await fetch(`${path}_forcefields.json`).then(
    (response) => (response.ok ? response.text() : ''),
    () => '',
  )
  return decodeForcefields(text, config)
}
