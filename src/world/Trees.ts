import { CylinderGeometry, InstancedMesh, type Material, Object3D, SphereGeometry } from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { readJson } from '@/core/readText'
import type { Point } from '@/procgen/geometry2d'
import { sampleHeightmap, type TileHeights } from './heights/HeightmapManager'
import { type Block, InSight, inBlocks } from './InSight'

/** One line of a tile's tree file: metres from the tile's centre, `y` above its ground. */
export interface TreeSpot {
  x: number
  y: number
  z: number
  /** Not the tree's size: that comes from where it stands. */
  scale: number
}

/** The trees of one tile. */
export type Grove = readonly Block[]

/** The edge of a square whose trees are drawn or left out together, world units. */
const BLOCK = 190
/** From a tree's foot to the tip or the side of its crown at the most, with what the wind adds. */
const REACH = 18
/** From this distance on a crown is under seven pixels wide, and its trunk under one. World units. */
const DISTANT = 700

/** Plants every tile's trees, which share one trunk and one crown. */
export class Trees {
  readonly #mine = new Belongings()
  /** What each file held, the most recently asked last. Requests still under way count too. */
  readonly #files = new Map<string, Promise<TreeSpot[]>>()
  /** Stands in the city's own group. */
  readonly inSight: InSight

  constructor(
    readonly trunkMaterial: Material,
    readonly canopyMaterial: Material,
    /** How many tiles' files are kept. */
    readonly limit: number,
  ) {
    const trunk = this.#mine.keep(new CylinderGeometry(0.5, 0.8, 8, 6, 1, true).translate(0, 4, 0))
    const canopy = this.#mine.keep(new SphereGeometry(5, 8, 6).translate(0, 12, 0))
    const distantCanopy = this.#mine.keep(new SphereGeometry(5.4, 5, 3).translate(0, 12, 0))
    this.#mine.keep(trunkMaterial)
    this.#mine.keep(canopyMaterial)
    const near = [new InstancedMesh(trunk, trunkMaterial, 0), new InstancedMesh(canopy, canopyMaterial, 0)]
    this.inSight = this.#mine.keep(new InSight(near, [new InstancedMesh(distantCanopy, canopyMaterial, 0)], DISTANT))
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
    const trees = spots.filter((spot) => !isPlaceholder(spot))
    const grove = inBlocks(trees, BLOCK, REACH, (spot) => {
      placeTree(spot, ground)
      if (heights) tree.position.y += sampleHeightmap(tree.position.x, tree.position.z, heights.data)
      tree.position.x += middle.x
      tree.position.z += middle.z
      tree.updateMatrix()
      return tree.matrix
    })
    this.inSight.take(grove)
    return grove
  }

  fell(grove: Grove): void {
    this.inSight.groups.delete(grove)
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

const tree = new Object3D()

/** Size, turn and lean follow from where a tree stands, so it is the same tree on every visit and every device. */
function placeTree({ x, y, z }: TreeSpot, ground: number): void {
  const seed = 127.1 * x + 311.7 * z
  const r0 = seededRandom(seed)
  const r1 = seededRandom(seed + 1)
  const r2 = seededRandom(seed + 2)
  const r3 = seededRandom(seed + 3)
  const r4 = seededRandom(seed + 4)
  const height = 0.35 * (0.75 + 1.125 * r2)
  const width = height * (0.7 + 0.6 * r3)
  const leans = r0 > 0.7 ? 0.03 : 0
  tree.position.set(x + 1.6 * (r0 - 0.5), y + ground, z + 1.6 * (r1 - 0.5))
  tree.scale.set(width, height, width)
  tree.rotation.set(leans * (r1 - 0.5), 2 * Math.PI * r4, leans * (r2 - 0.5))
}
