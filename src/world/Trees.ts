import { CylinderGeometry, type Material, Object3D, Sphere, SphereGeometry } from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { readJson } from '@/core/readText'
import type { Point } from '@/procgen/geometry2d'
import { sampleHeightmap, type TileHeights } from './heights/HeightmapManager'
import { type TreeBlock, TreesInSight } from './TreesInSight'

/** One line of a tile's tree file: metres from the tile's centre, `y` above its ground. */
export interface TreeSpot {
  x: number
  y: number
  z: number
  /** Not the tree's size: that comes from where it stands. */
  scale: number
}

/** The trees of one tile. */
export type Grove = readonly TreeBlock[]

/** The edge of a square whose trees are drawn or left out together, world units. */
const BLOCK = 190
/** From a tree's foot to the tip or the side of its crown at the most, with what the wind adds. */
const REACH = 18

/** Plants every tile's trees, which share one trunk and one crown. */
export class Trees {
  readonly #mine = new Belongings()
  /** What each file held, the most recently asked last. Requests still under way count too. */
  readonly #files = new Map<string, Promise<TreeSpot[]>>()
  /** Stands in the city's own group. */
  readonly inSight: TreesInSight

  constructor(
    readonly trunkMaterial: Material,
    readonly canopyMaterial: Material,
    /** How many tiles' files are kept. */
    readonly limit: number,
  ) {
    const shapes = {
      trunk: this.#mine.keep(new CylinderGeometry(0.5, 0.8, 8, 6).translate(0, 4, 0)),
      canopy: this.#mine.keep(new SphereGeometry(5, 8, 6).translate(0, 12, 0)),
      distantCanopy: this.#mine.keep(new SphereGeometry(5.4, 5, 3).translate(0, 12, 0)),
    }
    this.inSight = new TreesInSight(shapes, this.#mine.keep(trunkMaterial), this.#mine.keep(canopyMaterial))
    this.#mine.keep(this.inSight)
  }

  /** Never fails: a tile whose file can't be read has no trees. */
  load(url: string): Promise<TreeSpot[]> {
    const file = this.#files.get(url) ?? readTreeFile(url).catch(() => [])
    this.#files.delete(url)
    this.#files.set(url, file)
    if (this.#files.size > this.limit) {
      const [oldest] = this.#files.keys()
      this.#files.delete(oldest)
    }
    return file
  }

  /** `middle` is the tile's; `ground` is the height of its ground in the city's frame, `heights` what rises from there. */
  plant(spots: readonly TreeSpot[], middle: Point, ground: number, heights: TileHeights | null = null): Grove {
    const squares = new Map<string, TreeSpot[]>()
    for (const spot of spots) {
      if (isPlaceholder(spot)) continue
      const square = `${Math.floor(spot.x / BLOCK)},${Math.floor(spot.z / BLOCK)}`
      const neighbours = squares.get(square)
      if (neighbours) neighbours.push(spot)
      else squares.set(square, [spot])
    }
    const grove = [...squares.values()].map((trees) => plantBlock(trees, middle, ground, heights))
    this.inSight.groves.add(grove)
    return grove
  }

  fell(grove: Grove): void {
    this.inSight.groves.delete(grove)
  }

  dispose(): void {
    this.#files.clear()
    this.#mine.dispose()
  }
}

/** Where a tile's trees stand. A tile without a file has none; the promise rejects when the server can't be reached. */
export async function readTreeFile(url: string): Promise<TreeSpot[]> {
  const response = await fetch(url)
  const spots: unknown = response.ok ? await readJson(response).catch(() => []) : []
  return Array.isArray(spots) ? spots : []
}

const isPlaceholder = ({ x, y, z, scale }: TreeSpot) => x === 0 && y === 0 && z === 0 && scale > 1000

function plantBlock(spots: readonly TreeSpot[], middle: Point, ground: number, heights: TileHeights | null): TreeBlock {
  const matrices = new Float32Array(16 * spots.length)
  const feet = spots.map((spot, i) => {
    placeTree(spot, ground)
    if (heights) tree.position.y += sampleHeightmap(tree.position.x, tree.position.z, heights.data)
    tree.position.x += middle.x
    tree.position.z += middle.z
    tree.updateMatrix()
    tree.matrix.toArray(matrices, 16 * i)
    return tree.position.clone()
  })
  const bounds = new Sphere().setFromPoints(feet)
  bounds.radius += REACH
  return { bounds, matrices }
}

const tree = new Object3D()

/** Size, turn and lean follow from where a tree stands, so it is the same tree on every visit and every device. */
function placeTree({ x, y, z }: TreeSpot, ground: number): void {
  const seed = 127.1 * x + 311.7 * z
  const [r0, r1, r2, r3, r4] = [0, 1, 2, 3, 4].map((i) => seededRandom(seed + i))
  const height = 0.35 * (0.75 + 1.125 * r2)
  const width = height * (0.7 + 0.6 * r3)
  const leans = r0 > 0.7 ? 0.03 : 0
  tree.position.set(x + 1.6 * (r0 - 0.5), y + ground, z + 1.6 * (r1 - 0.5))
  tree.scale.set(width, height, width)
  tree.rotation.set(leans * (r1 - 0.5), 2 * Math.PI * r4, leans * (r2 - 0.5))
}
