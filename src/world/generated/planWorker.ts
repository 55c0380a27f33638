import { type BuiltTile, buildTileMeshes, type TileMesh } from '@/procgen/meshes/tileMeshes'
import { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import { readPlanFile } from '@/procgen/planFiles'
import { runSteps } from '@/procgen/steps'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import { bakeForcefields } from '../collision/bakeForcefields'
import { mergeForcefieldConfig } from '../collision/forcefieldConfig'

/** A request from the page, for the meshes of a tile (`gx`, `gz`) or for one of the city's files (`path`). */
export type PlanTask = { city: CityNumbers } & ({ gx: number; gz: number } | { path: string })
/** The answer to the request with the same id. `file` is null if there is no such file. */
export type PlanResponse = { id: number; tile?: BuiltTile; file?: string | null }

/** The numbers from which a city is generated. */
export type CityNumbers = readonly [seed: number, tilesX: number, tilesY: number]

/** Files with the walls of generated tiles, kept until the page requests them after it has shown the tile. */
const walls = new Map<string, string>()
let plan: ProceduralCityPlan | undefined

self.onmessage = async ({ data }: MessageEvent<PlanTask & { id: number }>) => {
  const { id, city } = data
  plan ??= new ProceduralCityPlan(...city)
  if ('path' in data) {
    const file = walls.get(data.path) ?? readPlanFile(plan, data.path)
    walls.delete(data.path)
    postMessage({ id, file } satisfies PlanResponse)
    return
  }
  const { gx, gz } = data
  const meshes = runSteps(buildTileMeshes(plan, gx, gz))
  const { tileX, tileY } = plan.realizeTile(gx, gz)
  walls.set(`tiles/optimized/14_${tileX}_${tileY}_forcefields.json`, await bakeWalls(meshes, gx, gz, plan.tileSize))
  const tile = { meshes, signs: plan.dataCenterSigns }
  const lists = meshes.flatMap(({ position, normal, uv, uv1, index }) => [position, normal, uv, uv1 ?? uv, index])
  postMessage({ id, tile } satisfies PlanResponse, { transfer: [...new Set(lists.map(({ buffer }) => buffer))] })
}

/** Reports a failed task as an error of the worker. Otherwise the page would wait for its answer forever. */
self.onunhandledrejection = ({ reason }) => {
  throw reason
}

async function bakeWalls(meshes: readonly TileMesh[], gx: number, gz: number, tileSize: number): Promise<string> {
  const { cx, cz } = tileFrame(gx, gz, tileSize)
  const houses = meshes.filter(({ name }) => name === 'proc_buildings')
  return JSON.stringify(await bakeForcefields(houses, { x: cx, z: cz }, mergeForcefieldConfig('procedural')))
}
