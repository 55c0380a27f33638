import { type BufferGeometry, Group, InstancedMesh, type Material, Matrix4, Object3D, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { readJson } from '@/core/readText'
import type { Point } from '@/procgen/geometry2d'
import { sampleHeightmap, type TileHeights } from './heights/HeightmapManager'
import { type Block, groupIntoBlocks, InSight } from './InSight'
import { fetchFile } from './tiles/tileThread'
import { CLUMP_RADIUS, createClumpModels, createTreeModels, type TreeModel } from './treeModels'

/**
 * A tree in the tree file of a tile. Coordinates are metres from the tile's centre; `y` is the height above the ground.
 */
export interface TreeSpot {
  x: number
  y: number
  z: number
  /** Doesn't affect the tree's size, which depends on its position. Very large values mark placeholders. */
  scale: number
  /** Radius in metres of a clump of trees that stands here instead of a single one. */
  clump?: number
}

/** The trees of one tile. */
export interface Grove {
  readonly singles: readonly Block[]
  readonly clumps: readonly Block[]
}

/**
 * Sizes of the squares whose trees are drawn or skipped together, in world units. Those of clumps are smaller, since
 * near clumps have many triangles.
 */
const BLOCK = { singles: 190, clumps: 95 }
/** Largest distance from the foot of a tree to any part of it, including its movement in the wind. */
const REACH = { singles: 18, clumps: 24 }

/** Loads and draws the trees of all tiles. They share a few models. */
export class Trees {
  readonly #disposables = new Belongings()
  /**
   * Cache of tree files, the most recently used last. It includes requests that are still running. Each file is packed
   * into one array, since garbage collections would have to visit tens of thousands of objects.
   */
  readonly #files = new Map<string, Promise<Float64Array>>()
  /** Draws the trees. Belongs in the city's container. */
  readonly container = new Group()
  readonly #singles: InSight
  readonly #clumps: InSight

  constructor(
    readonly trunkMaterial: Material,
    readonly canopyMaterial: Material,
    /** Number of files that are cached. */
    readonly limit: number,
  ) {
    this.#disposables.keep(trunkMaterial)
    this.#disposables.keep(canopyMaterial)
    this.#singles = this.#draw(createTreeModels())
    this.#clumps = this.#draw(createClumpModels())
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
    const group = (kind: keyof Grove, place: typeof placeTree) => {
      const trees = spots.filter((spot) => (kind === 'clumps') === Boolean(spot.clump) && !isPlaceholder(spot))
      return groupIntoBlocks(trees, BLOCK[kind], REACH[kind], (spot) => {
        const matrix = place(spot)
        const numbers = matrix.elements
        numbers[13] += ground + (heights ? sampleHeightmap(numbers[12], numbers[14], heights.data) : 0)
        numbers[12] += middle.x
        numbers[14] += middle.z
        return matrix
      })
    }
    const grove = { singles: group('singles', placeTree), clumps: group('clumps', placeClump) }
    this.#singles.addBlocks(grove.singles)
    this.#clumps.addBlocks(grove.clumps)
    return grove
  }

  remove({ singles, clumps }: Grove): void {
    this.#singles.groups.delete(singles)
    this.#clumps.groups.delete(clumps)
  }

  dispose(): void {
    this.#files.clear()
    this.container.removeFromParent()
    this.#disposables.dispose()
  }

  /** Creates the object that draws all trees with these models. */
  #draw(models: readonly TreeModel[]): InSight {
    const mesh = (shape: BufferGeometry, material: Material) =>
      new InstancedMesh(this.#disposables.keep(shape), material, 0)
    const levels = models.map(({ from, leaves, trunks }) => ({
      from,
      meshes: [...(trunks ? [mesh(trunks, this.trunkMaterial)] : []), mesh(leaves, this.canopyMaterial)],
    }))
    const inSight = this.#disposables.keep(new InSight(...levels))
    this.container.add(inSight)
    return inSight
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

function packSpots(spots: readonly TreeSpot[]): Float64Array {
  const numbers = new Float64Array(5 * spots.length)
  spots.forEach(({ x, y, z, scale, clump = 0 }, i) => {
    numbers[5 * i] = x
    numbers[5 * i + 1] = y
    numbers[5 * i + 2] = z
    numbers[5 * i + 3] = scale
    numbers[5 * i + 4] = clump
  })
  return numbers
}

const unpackSpots = (numbers: Float64Array): TreeSpot[] =>
  Array.from({ length: numbers.length / 5 }, (_, i) => ({
    x: numbers[5 * i],
    y: numbers[5 * i + 1],
    z: numbers[5 * i + 2],
    scale: numbers[5 * i + 3],
    clump: numbers[5 * i + 4],
  }))

const isPlaceholder = ({ x, y, z, scale }: TreeSpot) => x === 0 && y === 0 && z === 0 && scale > 1000

const tree = new Object3D()
const clumpPlace = new Matrix4()
const clumpSize = new Vector3()

/**
 * Returns the matrix of a tree on its tile. Size, rotation and tilt depend only on the position, so the tree looks the
 * same on every visit and every device.
 */
function placeTree({ x, y, z }: TreeSpot): Matrix4 {
  const seed = 127.1 * x + 311.7 * z
  const r0 = seededRandom(seed)
  const r1 = seededRandom(seed + 1)
  const r2 = seededRandom(seed + 2)
  const r3 = seededRandom(seed + 3)
  const r4 = seededRandom(seed + 4)
  const height = 0.35 * (0.75 + 1.125 * r2)
  const width = height * (0.7 + 0.6 * r3)
  const leans = r0 > 0.7 ? 0.03 : 0
  tree.position.set(x + 1.6 * (r0 - 0.5), y, z + 1.6 * (r1 - 0.5))
  tree.scale.set(width, height, width)
  tree.rotation.set(leans * (r1 - 0.5), 2 * Math.PI * r4, leans * (r2 - 0.5))
  tree.updateMatrix()
  return tree.matrix
}

/** Does the same for a clump. */
function placeClump({ x, y, z, clump = 0 }: TreeSpot): Matrix4 {
  const random = seededRandom(127.1 * x + 311.7 * z)
  const width = clump / CLUMP_RADIUS
  clumpSize.set(width, 0.65 + 0.3 * ((10 * random) % 1), width)
  return clumpPlace
    .makeRotationY(2 * Math.PI * random)
    .scale(clumpSize)
    .setPosition(x, y, z)
}
