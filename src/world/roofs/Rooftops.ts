import { buildType } from '@/core/build'
import { isMobile } from '@/core/device/DevicePerformance'
import type { Rooftop } from '@/procgen/tiles/rooftops'
import type { Tile } from '../tenants/Tenants'
import { fetchRooftops, fetchRooftopsOnTile } from './fetchRooftops'

/** A place on a roof where a bird can sit. */
export interface RoofAnchor extends Rooftop {
  /** Current world height of the roof, which changes while a dive raises the city. */
  roofY: number
}

/** Whether birds can land on roofs. They can't on phones. */
export const canLand = (): boolean => buildType !== 'mobile' && !isMobile()

/** The roofs of all loaded tiles. */
export class Rooftops {
  /** Number of roofs in the whole city. 0 until `count` has finished, and always in a generated city. */
  total = 0
  readonly #whole = fetchRooftops()
  readonly #tiles = new Map<string, readonly RoofAnchor[]>()
  #near: readonly RoofAnchor[] = []

  async count(): Promise<void> {
    this.total = (await this.#whole)?.length ?? 0
  }

  async onTileLoaded({ section: { tileKey }, center, turn }: Tile, tileSize: number): Promise<void> {
    const list = await (this.#whole ?? fetchRooftopsOnTile(tileKey))
    if (!(await turn())) return
    const isHere = ({ x, z }: Rooftop) => Math.max(Math.abs(x - center.x), Math.abs(z - center.z)) <= tileSize / 2
    // The properties are written out, because objects that were copied with `...` are a hundred times slower to search.
    const anchors = list.filter(isHere).map(({ id, x, z, ry }): RoofAnchor => ({ id, x, z, ry, roofY: ry }))
    this.#tiles.set(tileKey, anchors)
    this.#near = [...this.#tiles.values()].flat()
  }

  onTileUnloaded(tileKey: string): void {
    if (this.#tiles.delete(tileKey)) this.#near = [...this.#tiles.values()].flat()
  }

  /**
   * The nearest roof within `radius`, or null. It is called several times per second in a dive, so it allocates no
   * memory.
   */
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
