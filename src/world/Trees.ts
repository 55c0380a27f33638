import {
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  InstancedMesh,
  type Material,
  Object3D,
  SphereGeometry,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { readJson } from '@/core/readText'
import type { Point } from '@/procgen/geometry2d'
import { sampleHeightmap, type TileHeights } from './heights/HeightmapManager'
import { type Block, groupIntoBlocks, InSight } from './InSight'
import { fetchFile } from './tiles/tileThread'

/**
 * A tree in the tree file of a tile. Coordinates are metres from the tile's centre; `y` is the height above the ground.
 */
export interface TreeSpot {
  x: number
  y: number
  z: number
  /** Doesn't affect the tree's size, which depends on its position. Very large values mark placeholders. */
  scale: number
}

/** The trees of one tile. */
export type Grove = readonly Block[]

/** Size of the squares whose trees are drawn or skipped together, in world units. */
const BLOCK = 190
/** Largest distance from a tree's foot to any part of its crown, including its movement in the wind. */
const REACH = 18
/** Distance in world units from which trees are drawn with simpler geometry. There a crown is ten pixels wide. */
const DISTANT = 500
/** Distance from which crowns are less than six pixels wide. They have four triangles there, and no trunks. */
const TINY = 900

/** Loads and draws the trees of all tiles. They share one model of a trunk and one of a crown. */
export class Trees {
  readonly #disposables = new Belongings()
  /**
   * Cache of tree files, the most recently used last. It includes requests that are still running. Each file is packed
   * into one array, since garbage collections would have to visit tens of thousands of objects.
   */
  readonly #files = new Map<string, Promise<Float64Array>>()
  /** Draws the trees. Belongs in the city's container. */
  readonly inSight: InSight

  constructor(
    readonly trunkMaterial: Material,
    readonly canopyMaterial: Material,
    /** Number of files that are cached. */
    readonly limit: number,
  ) {
    const trunk = this.#disposables.keep(new CylinderGeometry(0.5, 0.8, 8, 6, 1, true).translate(0, 4, 0))
    const distantTrunk = this.#disposables.keep(new CylinderGeometry(0.5, 0.8, 8, 3, 1, true).translate(0, 4, 0))
    const canopy = this.#disposables.keep(new SphereGeometry(5, 8, 6).translate(0, 12, 0))
    const distantCanopy = this.#disposables.keep(new SphereGeometry(5.4, 5, 3).translate(0, 12, 0))
    // A pyramid without a base, since distant trees are never seen from below.
    const tinyCanopy = this.#disposables.keep(new ConeGeometry(6, 9, 4, 1, true).translate(0, 13, 0))
    this.#disposables.keep(trunkMaterial)
    this.#disposables.keep(canopyMaterial)
    const trunks = (shape: BufferGeometry) => new InstancedMesh(shape, trunkMaterial, 0)
    const crowns = (shape: BufferGeometry) => new InstancedMesh(shape, canopyMaterial, 0)
    this.inSight = this.#disposables.keep(
      new InSight(
        { from: 0, meshes: [trunks(trunk), crowns(canopy)] },
        { from: DISTANT, meshes: [trunks(distantTrunk), crowns(distantCanopy)] },
        { from: TINY, meshes: [crowns(tinyCanopy)] },
      ),
    )
  }

  /** Loads the trees of a tile. Never throws: if the file can't be read, the tile has no trees. */
  async load(url: string): Promise<TreeSpot[]> {
    const file = this.#files.get(url) ?? readTreeFile(url).then(packSpots, () => new Float64Array())
    this.#files.delete(url)
    this.#files.set(url, file)
    if (this.#files.size > this.limit) {
      const [oldest] = this.#files.keys()
      this.#files.delete(oldest)
    }
    return unpackSpots(await file)
  }

  /**
   * Adds the trees of a tile. `middle`: centre of the tile. `ground`: height of the flat ground in the city's
   * container. `heights`: hills on top of it.
   */
  plant(spots: readonly TreeSpot[], middle: Point, ground: number, heights: TileHeights | null = null): Grove {
    const trees = spots.filter((spot) => !isPlaceholder(spot))
    const grove = groupIntoBlocks(trees, BLOCK, REACH, (spot) => {
      placeTree(spot, ground)
      if (heights) tree.position.y += sampleHeightmap(tree.position.x, tree.position.z, heights.data)
      tree.position.x += middle.x
      tree.position.z += middle.z
      tree.updateMatrix()
      return tree.matrix
    })
    this.inSight.addBlocks(grove)
    return grove
  }

  remove(grove: Grove): void {
    this.inSight.groups.delete(grove)
  }

  dispose(): void {
    this.#files.clear()
    this.#disposables.dispose()
  }
}

/**
 * Reads the tree file of a tile. Returns no trees if there is no valid file, but rejects if the server can't be
 * reached.
 */
export async function readTreeFile(url: string): Promise<TreeSpot[]> {
  const response = await fetchFile(url)
  const spots: unknown = response.ok ? await readJson(response).catch(() => []) : []
  return Array.isArray(spots) ? spots : []
}

const packSpots = (spots: readonly TreeSpot[]) =>
  Float64Array.from(spots.flatMap(({ x, y, z, scale }) => [x, y, z, scale]))

const unpackSpots = (numbers: Float64Array): TreeSpot[] =>
  Array.from({ length: numbers.length / 4 }, (_, i) => ({
    x: numbers[4 * i],
    y: numbers[4 * i + 1],
    z: numbers[4 * i + 2],
    scale: numbers[4 * i + 3],
  }))

const isPlaceholder = ({ x, y, z, scale }: TreeSpot) => x === 0 && y === 0 && z === 0 && scale > 1000

const tree = new Object3D()

/**
 * Places `tree`. Its size, rotation and tilt depend only on its position, so it looks the same on every visit and every
 * device.
 */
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
