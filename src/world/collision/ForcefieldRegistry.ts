import type { BuildingForcefield } from './BuildingForcefield'
import type { ForcefieldConfig } from './forcefieldConfig'
import { buildForcefieldMaskShapes } from './maskShapes'

/** All that is solid in the city, by whose it is and by where it stands. */
export class ForcefieldRegistry {
  readonly sections = new Map<string, readonly BuildingForcefield[]>()
  /** Squares of the ground, each with all that reaches into it. */
  readonly #buckets = new Map<number, BuildingForcefield[]>()
  readonly #bucketsOf = new Map<string, Set<number>>()
  readonly #edge: number
  #search = 0

  constructor(readonly config: ForcefieldConfig) {
    this.#edge = Math.max(20, config.spatialBucketSize || 80)
  }

  /** Takes the place of what the section had. */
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

  /** Fills `out` with what reaches within `radius` of a place, and from `lowest` to `highest` when these are given. */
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

/** A small whole number, so that looking it up allocates nothing. It repeats only after 32,768 buckets. */
const bucketKey = (bx: number, bz: number): number => ((bx & 0x7fff) << 15) | (bz & 0x7fff)
