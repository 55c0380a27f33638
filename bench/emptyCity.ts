import { PerspectiveCamera, Scene } from 'three'
import { cityManager } from '../src/core/CityManager'
import { setupProceduralCity } from '../src/procgen/runtime'
import { buildWorldConfig } from '../src/state/worldConfig'
import { CityGrid } from '../src/world/CityGrid'

/** A generated city without a page, before its first tile. */
export function createEmptyCity(seed: number) {
  setupProceduralCity(seed)
  cityManager.setCurrentCity('procedural')
  const config = buildWorldConfig()
  const camera = new PerspectiveCamera()
  const city = new CityGrid(new Scene(), camera, config)
  city.loader.loadAsync = () => new Promise(() => {}) // statues are files
  return { city, camera, config }
}
