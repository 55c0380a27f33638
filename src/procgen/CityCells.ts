import { BoundedCache } from './boundedCache'
import { placeBuildings } from './buildings/placeBuildings'
import { cellKey, type RealizedCell } from './cells/cell'
import { realizeCell } from './cells/realizeCell'
import type { CityGround, GroundCell } from './ground/CityGround'
import { LandmarkSites } from './landmarks/LandmarkSites'
import type { BuildingRecord, DataCenterSignSite } from './records'
import { rngFor } from './seededRandom'
import { runSteps } from './steps'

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
    return this.#buildings.getOrMake(cellKey(place), () => runSteps(this.#build(place)))
  }

  /** Lays out a cell and adds its buildings, in steps. Afterwards `layout` and `buildings` return at once. */
  *prepare(place: GroundCell): Generator<void, void> {
    this.layout(place)
    yield
    yield* this.#buildings.prepare(cellKey(place), () => this.#build(place))
  }

  *#build(place: GroundCell): Generator<void, readonly BuildingRecord[]> {
    const out: BuildingRecord[] = []
    const random = rngFor(this.seed, 'bldg', place.kV, place.kH)
    const sign = yield* placeBuildings(this.layout(place), { ground: this.ground, random, out })
    if (sign) this.signs.set(cellKey(place), sign)
    return out
  }

  /** Clears the caches. Needed once the landmark sites are known: cells laid out before lack them. */
  forget(): void {
    this.#layouts.clear()
    this.#buildings.clear()
  }
}
