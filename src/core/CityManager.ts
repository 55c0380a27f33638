import { getCityConfig, isCityId } from './cities'
import type { AssetKind, CityConfig, CityId, CustomLandmark, Landmarks } from './cities/types'
import { fileAddress } from './fileAddress'
import type { WorldBounds } from './GridCoverage'
import type { WorldFrame } from './tileMaths'

/** Knows which city is being played and answers for it. */
export class CityManager {
  currentCity: CityId = 'london-abridged'
  /** Phones keep downloaded cities in a folder of their own. Answers null where the game's own folder holds. */
  _mobileAssetResolver: ((cityId: string, kind: AssetKind) => string | null) | null = null

  /** False, and no change, for a city that does not exist. */
  setCurrentCity(cityId: string): boolean {
    if (!isCityId(cityId)) {
      console.warn(`City ${cityId} not found, keeping current city: ${this.currentCity}`)
      return false
    }
    this.currentCity = cityId
    return true
  }

  getCurrentConfig(): CityConfig {
    return getCityConfig(this.currentCity)
  }

  getCurrentCityName(): string {
    return this.getCurrentConfig().name
  }

  /** Address of a file, or of the folder of that kind. */
  getAssetPath(kind: AssetKind, fileName = ''): string {
    return this.getAssetPathForCity(this.currentCity, kind, fileName)
  }

  getAssetPathForCity(cityId: string, kind: AssetKind, fileName = ''): string {
    const folder = this._mobileAssetResolver?.(cityId, kind) ?? getCityConfig(cityId).assets[kind]
    return fileName ? fileAddress(folder + fileName) : folder
  }

  getWorldBounds(): WorldBounds {
    return this.getCurrentConfig().world.bounds
  }

  /** What `latLonToWorld` and `CoordUtils` need to know. */
  getWorldFrame(): WorldFrame {
    const { osm, world } = this.getCurrentConfig()
    return { zoom: osm.zoomLevel, baseTileX: osm.baseTile.x, baseTileY: osm.baseTile.y, tileSize: world.tileSize }
  }

  getLandmarks(): Landmarks {
    return this.getCurrentConfig().landmarks
  }

  getCustomLandmarks(): CustomLandmark[] {
    return this.getCurrentConfig().customLandmarks ?? []
  }

  getFogSettings(): CityConfig['visuals']['fog'] {
    return this.getCurrentConfig().visuals.fog
  }

  getWaterConfig(): CityConfig['visuals']['water'] {
    return this.getCurrentConfig().visuals.water
  }

  getPostProcessingConfig(): CityConfig['visuals']['postProcessing'] {
    return this.getCurrentConfig().visuals.postProcessing
  }

  /** Clues come more often the more of the city's landmarks (0 to 1) have been discovered. */
  getScaledClueProbability(probability: number, explored = 0): number {
    return Math.min(probability * (1 + 0.5 * explored), 0.2)
  }
}

export const cityManager = new CityManager()
