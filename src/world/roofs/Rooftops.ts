import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import type { Rooftop } from '@/procgen/tiles/rooftops'
import type { Tile } from '../tenants/Tenants'

/** A place on a roof where a bird can sit. */
export interface RoofAnchor extends Rooftop {
  /** As high as the roof is drawn now. */
  roofY: number
}

/** On phones birds only fly. */
export const canLand = (): boolean => buildType !== 'mobile' && !isMobile()

/** The roofs of the tiles that are there. */
export class Rooftops {
  /** Of the whole city. 0 until they are counted; nobody counts those of a generated city. */
  total = 0
  readonly #tiles = new Map<string, readonly RoofAnchor[]>()
  readonly #isGenerated = cityManager.currentCity === 'procedural'
  readonly #whole = this.#isGenerated ? Promise.resolve([]) : fetchRooftops('rooftops.json')
  #near: readonly RoofAnchor[] = []

  async count(): Promise<void> {
    this.total = (await this.#whole).length
  }

  async onTileLoaded({ section: { tileKey }, center, turn }: Tile, tileSize: number): Promise<void> {
    const list = await (this.#isGenerated ? fetchRooftops(`optimized/${tileKey}_rooftops.json`) : this.#whole)
    if (!(await turn())) return
    const isHere = ({ x, z }: Rooftop) => Math.max(Math.abs(x - center.x), Math.abs(z - center.z)) <= tileSize / 2
    this.#tiles.set(
      tileKey,
      list.filter(isHere).map((roof) => ({ ...roof, roofY: roof.ry })),
    )
    this.#near = [...this.#tiles.values()].flat()
  }

  onTileUnloaded(tileKey: string): void {
    if (this.#tiles.delete(tileKey)) this.#near = [...this.#tiles.values()].flat()
  }

  /** Asked several times a second in a dive: it makes nothing. */
  nearest(x: number, z: number, radius: number): RoofAnchor | null {
    let nearest: RoofAnchor | null = null
    let least = radius ** 2
    for (const roof of this.#near) {
      const distance = (roof.x - x) ** 2 + (roof.z - z) ** 2
      if (distance > least) continue
      least = distance
      nearest = roof
    }
    return nearest
  }
}

/** A list of roofs among the city's tiles. Whatever is wrong with it, the city has none then. */
async function fetchRooftops(file: string): Promise<Rooftop[]> {
  try {
    const response = await fetch(cityManager.getAssetPath('tiles', file))
    const list = response.ok ? await response.json() : []
    return Array.isArray(list) ? list : []
  } catch {
    return []
  }
}
