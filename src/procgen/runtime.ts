import { setProceduralCityConfig } from '@/core/cities'
import { ProceduralCityPlan } from './ProceduralCityPlan'
import { renderProceduralPreviews } from './previews/renderProceduralPreviews'
import { setProceduralPlan } from './registry'
import { addCentralStatue, addMinorStatues } from './statues'
import { installProcFetchHook } from './virtualFiles'

/**
 * Sets up the city "procedural" for a seed: its record, its plan, its files and, over the next seconds, its maps. A
 * saved game gives the size of its city in tiles; without it the seed decides.
 */
export function setupProceduralCity(seed: number, tilesX: number | null = null, tilesY: number | null = null) {
  const plan = new ProceduralCityPlan(seed, tilesX, tilesY)
  const size = { tilesX: plan.tilesX, tilesY: plan.tilesY }
  const config = setProceduralCityConfig(seed, size.tilesX, size.tilesY)
  setProceduralPlan(plan)
  addCentralStatue(config, plan)
  addMinorStatues(config, plan)
  installProcFetchHook()
  renderProceduralPreviews(plan)
  return { seed, ...size }
}
