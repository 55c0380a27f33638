import type { Object3D } from 'three'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { fileAddress } from '@/core/fileAddress'
import { readText } from '@/core/readText'
import { sectionKey as sectionKeyOf } from '@/core/tileMaths'
import type { CityState } from '../CityState'
import type { TileSection, TileTurn } from '../tileSection'
import { fetchFile } from '../tiles/tileThread'
import type { BuildingForcefield } from './BuildingForcefield'
import { type BakedForcefields, decodeForcefields } from './bakedForcefields'
import { computeBuildingForcefields } from './extractForcefields'
import type { ForcefieldConfig } from './forcefieldConfig'
import { Heightfield } from './Heightfield'
import { isBuildingMesh } from './isBuildingMesh'
import { reportDifferences } from './parity'

type Built = Pick<CityState, 'forcefields' | 'forcefieldConfig' | 'gridSections' | 'config' | '_swoopOffset'>

/** Creates the walls of every tile, from the tile's baked file or else from its meshes. */
export class Walls {
  /** Heights of the roofs by section. Empty without the setting `heightfieldEnabled`. */
  readonly heightfields = new Map<string, Heightfield>()

  constructor(readonly city: Built) {}

  /** Loads the baked walls of a tile, or null if there are none. Never throws. */
  async load(tileKey: string): Promise<BakedForcefields | null> {
    const { forcefieldConfig } = this.city
    if (forcefieldConfig.heightfieldEnabled) return null
    return fetchForcefields(`${cityManager.getAssetPath('tiles')}optimized/${tileKey}`, forcefieldConfig)
  }

  /**
   * Replaces the walls of a section. Returns the heights of its buildings in metres, on which the ground fog depends.
   * `file` is the result of `load`.
   */
  async rebuild(
    sectionKey: string,
    tile: Object3D,
    turn: TileTurn,
    file: Promise<BakedForcefields | null>,
  ): Promise<readonly number[]> {
    const { forcefieldConfig, gridSections } = this.city
    const { adaptiveGroundFog } = cityManager.getFogSettings()
    const lowest = adaptiveGroundFog?.enabled ? (adaptiveGroundFog.minBuildingHeight ?? 0) : Number.POSITIVE_INFINITY
    const { heightfieldEnabled } = forcefieldConfig
    const section = gridSections.get(sectionKey)
    if (!section || (!forcefieldConfig.enabled && lowest === Number.POSITIVE_INFINITY)) {
      this.clear(sectionKey)
      return []
    }
    const baked = await file
    if (!(await turn())) return []
    if (baked && !CHECKS_BAKED) {
      this.#set(sectionKey, baked.circles)
      return baked.buildingHeights.filter((height) => height >= lowest)
    }
    if (!baked && isMobile() && !heightfieldEnabled) {
      this.clear(sectionKey)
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
    if (heightfieldEnabled && forcefieldConfig.enabled) await this.#measureRoofs(section, tile)
    return buildingHeights ?? []
  }

  /** Height of the highest roof within `around` cells of a position, or null if none is known. */
  heightAt(x: number, z: number, around: number): number | null {
    const { tileSize } = this.city.config
    const heightfield = this.heightfields.get(sectionKeyOf(Math.floor(x / tileSize), Math.floor(z / tileSize)))
    const height = heightfield?.heightAt(x, z, around) ?? null
    return height === null ? null : height + this.city._swoopOffset
  }

  clear(sectionKey: string): void {
    this.city.forcefields.clear(sectionKey)
    this.heightfields.delete(sectionKey)
  }

  dispose(): void {
    this.city.forcefields.clearAll()
    this.heightfields.clear()
  }

  async #measureRoofs({ gx, gz }: TileSection, tile: Object3D): Promise<void> {
    const { forcefieldConfig, config, _swoopOffset } = this.city
    const roofs = new Heightfield(gx * config.tileSize, gz * config.tileSize, config.tileSize, forcefieldConfig)
    const key = sectionKeyOf(gx, gz)
    if (await roofs.build(tile, isBuildingMesh, _swoopOffset)) this.heightfields.set(key, roofs)
    else this.heightfields.delete(key)
  }

  #set(sectionKey: string, walls: readonly BuildingForcefield[]): void {
    this.city.forcefields.set(sectionKey, this.city.forcefieldConfig.enabled ? walls : [])
  }
}

/** Whether to compare every baked file with the walls that are computed from the tile's meshes. */
const CHECKS_BAKED = new URLSearchParams(globalThis.location?.search).get('ffparity') === '1'

/**
 * Loads a file with baked walls. `path` is its address up to "_forcefields.json". Returns null if the file is missing
 * or can't be used.
 */
export async function fetchForcefields(path: string, config: ForcefieldConfig): Promise<BakedForcefields | null> {
  const text = await fetchFile(fileAddress(`${path}_forcefields.json`))
    .then((response) => (response.ok ? readText(response) : ''))
    .catch(() => '')
  return decodeForcefields(text, config)
}
