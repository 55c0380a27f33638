import { BufferAttribute, BufferGeometry, type Intersection, Mesh, Raycaster, Vector3 } from 'three'
import type { CityPlan } from '@/procgen/CityPlan'
import type { Point } from '@/procgen/geometry2d'
import { chooseRooftops, LOWEST_ROOF, ROOF_MARGIN, type RoofPlace, type Rooftop } from '@/procgen/tiles/rooftops'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import type { SketchGround } from '../ground/SketchGround'
import { buildLandmark } from '../landmarkShapes'

/** Forms of landmarks that have no roof, however flat their decks and lawns are. */
const ROOFLESS = ['bridge', 'garden', 'greenhouse', 'ship', 'stadium', 'statue', 'wheel']
/** How many points along each side of a landmark are tested for a flat roof. */
const TRIES = 9

/** The rooftops of a whole city, chosen from its houses and landmarks. */
export function rooftopsOf(plan: CityPlan, { sketch }: SketchGround): Rooftop[] {
  const { tilesX, tilesY, tileSize } = plan
  return Array.from({ length: tilesX * tilesY }, (_, i) => {
    const [gx, gz] = [i % tilesX, Math.floor(i / tilesX)]
    const { cx, cz, minX, maxX, minZ, maxZ } = tileFrame(gx, gz, tileSize)
    const landmarks = sketch.landmarks
      .filter(({ x, z }) => x >= minX && x < maxX && z >= minZ && z < maxZ)
      .filter(({ model, form }) => !model && !ROOFLESS.includes(form))
      .flatMap((place) => highestFlatPlace(buildLandmark(place, place.x - cx, place.z - cz)) ?? [])
    return chooseRooftops(gx, gz, tileSize, plan.getTileBuildings(gx, gz), landmarks)
  }).flat()
}

const DOWN = new Vector3(0, -1, 0)

function highestFlatPlace({ position, index }: ReturnType<typeof buildLandmark>): RoofPlace | null {
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(position, 3))
  const mesh = new Mesh(geometry.setIndex(new BufferAttribute(index, 1)))
  geometry.computeBoundingBox()
  const { min, max } = geometry.boundingBox ?? { min: DOWN, max: DOWN }
  const ray = new Raycaster()
  const topAt = ({ x, z }: Point): Intersection | undefined => {
    ray.set(new Vector3(x, max.y + 1, z), DOWN)
    return ray.intersectObject(mesh)[0]
  }
  let best: RoofPlace | null = null
  for (let i = 0; i < TRIES ** 2; i++) {
    const [across, along] = [i % TRIES, Math.floor(i / TRIES)].map((step) => (step + 0.5) / TRIES)
    const place = { x: min.x + across * (max.x - min.x), z: min.z + along * (max.z - min.z) }
    const top = topAt(place)
    if (!top || (top.face?.normal.y ?? 0) < 0.99 || top.point.y < (best?.height ?? LOWEST_ROOF)) continue
    const around = [-ROOF_MARGIN, ROOF_MARGIN].flatMap((d) => [
      { x: place.x + d, z: place.z },
      { x: place.x, z: place.z + d },
    ])
    const isFlat = around.every((p) => Math.abs((topAt(p)?.point.y ?? 0) - top.point.y) < 0.1)
    if (isFlat) best = { ...place, height: top.point.y }
  }
  return best
}
