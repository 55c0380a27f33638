import type { BuildingForcefield } from './BuildingForcefield'
import type { ForcefieldConfig } from './forcefieldConfig'
import { buildForcefieldMaskShapes } from './maskShapes'

/** All solid shapes of the city, by section and by position. */
export class ForcefieldRegistry {
  readonly sections = new Map<string, readonly BuildingForcefield[]>()
  /** Shapes by the square of ground that they reach into. A shape may be in several squares. */
  readonly #buckets = new Map<number, BuildingForcefield[]>()
  readonly #bucketsOf = new Map<string, Set<number>>()
  readonly #edge: number
  #search = 0

  constructor(readonly config: ForcefieldConfig) {
    this.#edge = Math.max(20, config.spatialBucketSize || 80)
  }

  /** Replaces the shapes of a section. */
  set(sectionKey: string, fields: readonly BuildingForcefield[]): void {
    this.clear(sectionKey)
    if (!fields.length) return
    this.sections.set(sectionKey, fields)
    const buckets = new Set<number>()
    this.#bucketsOf.set(sectionKey, buckets)
    for (const field of fields) {
      this.#shapeMask(field)
      field._sectionKey = sectionKey
      field._queryId = 0
      const { x, z, broadR } = field
      for (let bx = this.#at(x - broadR); bx <= this.#at(x + broadR); bx++) {
        for (let bz = this.#at(z - broadR); bz <= this.#at(z + broadR); bz++) {
          const key = bucketKey(bx, bz)
          const bucket = this.#buckets.get(key)
          if (bucket) bucket.push(field)
          else this.#buckets.set(key, [field])
          buckets.add(key)
        }
      }
    }
  }

  clear(sectionKey: string): void {
    this.sections.delete(sectionKey)
    for (const key of this.#bucketsOf.get(sectionKey) ?? []) {
      const others = this.#buckets.get(key)?.filter((field) => field._sectionKey !== sectionKey)
      if (others?.length) this.#buckets.set(key, others)
      else this.#buckets.delete(key)
    }
    this.#bucketsOf.delete(sectionKey)
  }

  clearAll(): void {
    this.sections.clear()
    this.#buckets.clear()
    this.#bucketsOf.clear()
  }

  /**
   * Fills `out` with the shapes within `radius` of a position that reach into the heights from `lowest` to `highest`.
   */
  findNear(x: number, z: number, radius: number, out: BuildingForcefield[], lowest: number, highest: number): void {
    out.length = 0
    if (!this.config.enabled) return
    const search = ++this.#search
    const toX = this.#at(x + radius)
    const toZ = this.#at(z + radius)
    for (let bx = this.#at(x - radius); bx <= toX; bx++) {
      for (let bz = this.#at(z - radius); bz <= toZ; bz++) {
        const bucket = this.#buckets.get(bucketKey(bx, bz))
        if (!bucket) continue
        for (let i = 0; i < bucket.length; i++) {
          const field = bucket[i]
          if (field._queryId === search) continue
          field._queryId = search
          if (field.yMin > highest || field.yMax < lowest) continue
          const reach = radius + field.broadR
          const dx = field.x - x
          const dz = field.z - z
          if (dx * dx + dz * dz <= reach * reach) out.push(field)
        }
      }
    }
  }

  #at(place: number): number {
    return Math.floor(place / this.#edge)
  }

  #shapeMask(field: BuildingForcefield): void {
    if (!field.maskLo && !field.maskHi) return
    const { footprintMaskResolution = 0, largeMeshBinSize, padding } = this.config
    field.maskCellSize = footprintMaskResolution > 0 ? largeMeshBinSize / footprintMaskResolution : 0
    field.maskPadding = padding
    if (footprintMaskResolution === 8 && field.maskCellSize > 0) buildForcefieldMaskShapes(field, field.maskCellSize)
  }
}

/**
 * Key of a square of ground. It is a small integer, so that a lookup allocates no memory. Keys repeat after 32,768
 * squares in each direction.
 */
const bucketKey = (bx: number, bz: number): number => ((bx & 0x7fff) << 15) | (bz & 0x7fff)
