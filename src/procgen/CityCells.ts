import { BoundedCache } from './boundedCache'
import { placeBuildings } from './buildings/placeBuildings'
import { cellKey, type RealizedCell } from './cells/cell'
import { realizeCell } from './cells/realizeCell'
import type { CityGround, GroundCell } from './ground/CityGround'
import { LandmarkSites } from './landmarks/LandmarkSites'
import type { BuildingRecord, DataCenterSignSite } from './records'
import { rngFor } from './seededRandom'

/** The cells of a city, laid out and built when first asked for. Neighbouring tiles and maps share them. */
export class CityCells {
  readonly sites = new LandmarkSites()
  /** Roof signs of the campuses built so far, by their cells' keys. */
  readonly signs = new Map<string, DataCenterSignSite>()

  readonly #layouts = new BoundedCache<RealizedCell>(4096)
  readonly #buildings = new BoundedCache<readonly BuildingRecord[]>(160)

  constructor(
    readonly seed: number,
    readonly ground: CityGround,
  ) {}

  layout(place: GroundCell): RealizedCell {
    return this.#layouts.getOrMake(cellKey(place), () => realizeCell(place, this.seed, this.ground, this.sites))
  }

  buildings(place: GroundCell): readonly BuildingRecord[] {
    const key = cellKey(place)
    return this.#buildings.getOrMake(key, () => {
      const out: BuildingRecord[] = []
      const random = rngFor(this.seed, 'bldg', place.kV, place.kH)
      const sign = placeBuildings(this.layout(place), { ground: this.ground, random, out })
      if (sign) this.signs.set(key, sign)
      return out
    })
  }

  /** What was laid out before all landmarks had their sites lacks them. */
  forget(): void {
    this.#layouts.clear()
    this.#buildings.clear()
  }
}
