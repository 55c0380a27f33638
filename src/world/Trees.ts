import { CylinderGeometry, InstancedMesh, type Material, Object3D, SphereGeometry } from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { sampleHeightmap, type TileHeights } from './heights/HeightmapManager'
import type { TreePair } from './tileSection'

/** One line of a tile's tree file: metres from the tile's centre, `y` above its ground. */
export interface TreeSpot {
  x: number
  y: number
  z: number
  /** Not the tree's size: that comes from where it stands. */
  scale: number
}

/** Plants every tile's trees: one shape for all trunks, one for all canopies, two draw calls a tile. */
export class Trees {
  readonly #mine = new Belongings()
  readonly #trunk = this.#mine.keep(new CylinderGeometry(0.5, 0.8, 8, 6).translate(0, 4, 0))
  readonly #canopy = this.#mine.keep(new SphereGeometry(5, 8, 6).translate(0, 12, 0))
  /** What each file held, the most recently asked last. Requests still under way count too. */
  readonly #files = new Map<string, Promise<TreeSpot[]>>()

  constructor(
    readonly trunkMaterial: Material,
    readonly canopyMaterial: Material,
    /** How many tiles' files are kept. */
    readonly limit: number,
  ) {
    this.#mine.keep(trunkMaterial)
    this.#mine.keep(canopyMaterial)
  }

  /** Never fails: a tile whose file can't be read has no trees. */
  load(url: string): Promise<TreeSpot[]> {
    const file = this.#files.get(url) ?? readTreeFile(url)
    this.#files.delete(url)
    this.#files.set(url, file)
    if (this.#files.size > this.limit) {
      const [oldest] = this.#files.keys()
      this.#files.delete(oldest)
    }
    return file
  }

  /** `ground` is the height of the tile's ground in its section, `heights` what rises from there. */
  plant(spots: readonly TreeSpot[], ground: number, heights: TileHeights | null = null): TreePair | null {
    const trees = spots.filter((spot) => !isPlaceholder(spot))
    if (!trees.length) return null
    const trunk = new InstancedMesh(this.#trunk, this.trunkMaterial, trees.length)
    const canopy = new InstancedMesh(this.#canopy, this.canopyMaterial, trees.length)
    trees.forEach((spot, i) => {
      placeTree(spot, ground)
      if (heights) raiseTree(heights)
      trunk.setMatrixAt(i, tree.matrix)
      canopy.setMatrixAt(i, tree.matrix)
    })
    // Now, while the frame has time for it, and not when they are first drawn.
    trunk.computeBoundingSphere()
    canopy.computeBoundingSphere()
    return { trunk, canopy }
  }

  dispose(): void {
    this.#files.clear()
    this.#mine.dispose()
  }
}

/** The shapes and materials stay: every tile shares them. */
export function fellTrees({ trunk, canopy }: TreePair): void {
  for (const mesh of [trunk, canopy]) {
    mesh.removeFromParent()
    mesh.dispose()
  }
}

async function readTreeFile(url: string): Promise<TreeSpot[]> {
  try {
    const response = await fetch(url)
    const spots: unknown = response.ok ? await response.json() : []
    return Array.isArray(spots) ? spots : []
  } catch {
    return []
  }
}

const isPlaceholder = ({ x, y, z, scale }: TreeSpot) => x === 0 && y === 0 && z === 0 && scale > 1000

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
  tree.updateMatrix()
}

/** By as much as the ground has risen where it stands. */
function raiseTree({ data }: TileHeights): void {
  tree.position.y += sampleHeightmap(tree.position.x, tree.position.z, data)
  tree.updateMatrix()
}
