import type { CityPlan } from '@/procgen/CityPlan'
import { pointInPolygon } from '@/procgen/geometry2d'
import { type SketchGround, siteOf } from '../ground/SketchGround'

const cm = (metres: number) => Math.round(metres * 100) / 100

/** The trees of a tile, in metres from its middle. None grows through a landmark; gardens keep theirs. */
export function treesOn(plan: CityPlan, { sketch, frame }: SketchGround, key: string, gx: number, gz: number) {
  const [middleX, middleZ] = [(gx + 0.5) * frame.tileSize, (gz + 0.5) * frame.tileSize]
  const sites = sketch.landmarks
    .filter(({ form }) => form !== 'garden')
    .map((place) => siteOf({ ...place, x: place.x - middleX, z: place.z - middleZ }, 1))
  return plan
    .getTreesJson(key)
    .filter((tree) => !sites.some((site) => pointInPolygon(tree, site)))
    .map(({ x, y, z, scale }) => ({ x: cm(x), y, z: cm(z), scale: cm(scale) }))
}
