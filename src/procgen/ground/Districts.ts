import { length2D } from '../geometry2d'
import type { District } from '../records'
import { fbm2D, hashInts, rngFor } from '../seededRandom'

interface Hub {
  x: number
  z: number
  /** Standard deviation of the hub's influence on the density, metres. */
  sigma: number
}

interface Circle {
  x: number
  z: number
  radius: number
}

/** Size and coast of the city, as `Districts` needs them. */
interface Land {
  tilesX: number
  tilesY: number
  worldW: number
  worldH: number
  waterSignedDist(x: number, z: number): number
}

/** Density, districts and parks of a generated city. */
export class Districts {
  readonly downtowns: Hub[] = []
  readonly towncenters: Hub[] = []
  readonly industrial: Circle
  readonly centralPark: Circle | null = null

  readonly #broad: number
  readonly #fine: number
  readonly #pockets: number
  readonly #parks: number

  constructor(seed: number, land: Land) {
    const { worldW, worldH } = land
    this.#broad = hashInts(seed, 7)
    this.#fine = hashInts(seed, 9)
    this.#pockets = hashInts(seed, 29)
    this.#parks = hashInts(seed, 8)

    const random = rngFor(seed, 'districts')
    const scale = Math.max(0.3, Math.min(1, Math.min(worldW, worldH) / 6000))
    const tiles = land.tilesX * land.tilesY
    /** Draws a dry spot between two shares of the city's width and height. The city's middle if it finds none. */
    const pick = (from: number, to: number) => {
      for (let attempt = 0; attempt < 12; attempt++) {
        const x = worldW * (from + (to - from) * random())
        const z = worldH * (from + (to - from) * random())
        if (land.waterSignedDist(x, z) > 50) return { x, z }
      }
      return { x: worldW / 2, z: worldH / 2 }
    }

    const downtowns = Math.min(3, 1 + Math.floor(tiles / 90))
    for (let i = 0; i < downtowns; i++) {
      this.downtowns.push({ ...pick(0.2, 0.8), sigma: (700 + 700 * random()) * scale })
    }
    const towncenters = Math.min(8, 2 + Math.floor(tiles / 24) + Math.floor(2 * random()))
    for (let i = 0; i < towncenters; i++) {
      this.towncenters.push({ ...pick(0.1, 0.9), sigma: (350 + 250 * random()) * scale })
    }

    // Industry lies near an edge of the city: of eight random places it takes the one nearest to the water.
    let site: { x: number; z: number } | null = null
    let nearest = Infinity
    for (let trial = 0; trial < 8; trial++) {
      const edge = Math.floor(4 * random())
      const along = 0.15 + 0.7 * random()
      const depth = 0.08 + 0.08 * random()
      const x = worldW * (edge === 0 ? 1 - depth : edge === 1 ? depth : along)
      const z = worldH * (edge === 2 ? 1 - depth : edge === 3 ? depth : along)
      const fromWater = land.waterSignedDist(x, z)
      if (fromWater > 60 && fromWater < nearest) {
        site = { x, z }
        nearest = fromWater
      }
    }
    this.industrial = site
      ? { ...site, radius: (600 + 400 * random()) * scale }
      : { x: worldW / 2, z: 0, radius: 500 * scale }

    if (random() < 0.2) this.centralPark = { ...pick(0.3, 0.7), radius: (250 + 300 * random()) * scale }
  }

  densityAt(x: number, z: number): number {
    let density = 0.11
    for (const hub of this.downtowns) density += pull(hub, x, z)
    for (const hub of this.towncenters) density += 0.55 * pull(hub, x, z)
    density += 0.22 * fbm2D(this.#broad, x / 2600, z / 2600)
    density += 0.12 * fbm2D(this.#fine, x / 900, z / 900)
    return Math.min(density, 1)
  }

  districtAt(x: number, z: number): District {
    if (isInside(this.industrial, x, z)) return 'industrial'
    const density = this.densityAt(x, z)
    const quietPocket = density < 0.72 && fbm2D(this.#pockets, x / 720, z / 720) > 0.73
    if (quietPocket) return 'residential'
    if (density > 0.38) return 'downtown'
    return density > 0.17 ? 'midrise' : 'residential'
  }

  parkFieldAt(x: number, z: number): number {
    return fbm2D(this.#parks, x / 3200, z / 3200)
  }

  inCentralPark(x: number, z: number): boolean {
    return this.centralPark !== null && isInside(this.centralPark, x, z)
  }
}

const pull = (hub: Hub, x: number, z: number): number =>
  Math.exp(-((x - hub.x) ** 2 + (z - hub.z) ** 2) / (2 * hub.sigma ** 2))

const isInside = (circle: Circle, x: number, z: number): boolean => length2D(x - circle.x, z - circle.z) < circle.radius
