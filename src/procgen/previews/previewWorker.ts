import { ProceduralCityPlan } from '../ProceduralCityPlan'
import { drawCityMaps } from './drawCityMaps'

/** Plans the city of a seed once more in this worker, and draws its maps without holding up the game. */
self.onmessage = async ({ data }: MessageEvent<{ seed: number; tilesX: number; tilesY: number }>) => {
  const plan = new ProceduralCityPlan(data.seed, data.tilesX, data.tilesY)
  for await (const map of drawCityMaps(plan)) postMessage(map)
  close()
}

/** Reports a failure as an error of the worker. Otherwise the page would wait for the maps forever. */
self.onunhandledrejection = ({ reason }) => {
  throw reason
}
