import { getCityConfig, isCityId } from './cities'
import type { AssetKind, CityConfig, CityId, CustomLandmark, Landmarks } from './cities/types'
import { fileAddress } from './fileAddress'
import type { WorldBounds } from './GridCoverage'
import type { WorldFrame } from './tileMaths'

/** Holds the id of the current city, and reads its configuration. */
export class CityManager {
  currentCity: CityId = 'london-abridged'
  /**
   * Set on phones: returns the folder of a downloaded city, or null if the files that came with the game are to be
   * used.
   */
  _mobileAssetResolver: ((cityId: string, kind: AssetKind) => string | null) | null = null

  /** Changes the current city. Returns false, and changes nothing, if there is no such city. */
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

  /** Address of a file of the current city, or of the folder for that kind of files. */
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

  /** The current city's position on the map, as `latLonToWorld` and `CoordUtils` need it. */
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

  /** Raises the probability of a clue with the share of the city's landmarks (0 to 1) that have been discovered. */
  getScaledClueProbability(probability: number, explored = 0): number {
    return Math.min(probability * (1 + 0.5 * explored), 0.2)
  }
}

export const cityManager = new CityManager()
