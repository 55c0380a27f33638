import { PerspectiveCamera, Scene } from 'three'
import { cityManager } from '../src/core/CityManager'
import { setupProceduralCity } from '../src/procgen/runtime'
import { buildWorldConfig } from '../src/state/worldConfig'
import { CityGrid } from '../src/world/CityGrid'

/** Creates a generated city without a page. It has no tiles yet. */
export function createEmptyCity(seed: number) {
  setupProceduralCity(seed)
  cityManager.setCurrentCity('procedural')
  const config = buildWorldConfig()
  const camera = new PerspectiveCamera()
  const city = new CityGrid(new Scene(), camera, config)
  city.loader.loadAsync = () => new Promise(() => {}) // statues are files, and nobody serves them here
  return { city, camera, config }
}
