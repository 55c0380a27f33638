import { Group, type Mesh, type Object3D, type Vector3 } from 'three'
import type { TileSection, TileTurn } from '../tileSection'

/** Somebody who lives on the city's tiles. Each says only what it needs to hear. */
export interface Tenant {
  /** All that it draws, placed in the city's own container. Without this nothing of it is seen. */
  readonly container?: Object3D
  /** The tile is finished. Nobody waits for the answer: ask `tile.turn()` between two pieces of work. */
  enter?(tile: Tile): unknown
  /** The tile leaves, and its meshes are freed soon after. Also comes for a section whose tile was never finished. */
  leave?(section: TileSection): unknown
  /** Every frame of the game, not while it is paused. */
  tick?(step: Step): unknown
  /**
   * A dive has raised the city to `lift` metres, `change` more than before. Only for what hangs in the scene itself, which
   * starts at `city._swoopOffset` if it enters during a dive.
   */
  raise?(lift: number, change: number): unknown
  /** The game is over. No `leave` follows for the tiles that are still there. */
  dispose?(): unknown
}

/** A finished tile. */
export interface Tile {
  readonly section: TileSection
  /** On the map: 8186 and 5447 of "14_8186_5447". */
  readonly column: number
  readonly row: number
  /** In the world, at height 0. */
  readonly center: Vector3
  /** The water of the tile's own scene. */
  readonly water: readonly Mesh[]
  /** Its parks and gardens. */
  readonly lawns: readonly Mesh[]
  readonly turn: TileTurn
}

/** One record, written anew in each frame: don't keep it. */
export interface Step {
  /** Seconds since the last frame. */
  dt: number
  /** Seconds on the city's clock, by which all its surfaces move. */
  time: number
  camera: Vector3
  bird: Vector3
}

/**
 * Tells every tenant, in the order in which they moved in. What one of them fails at, at once or later, harms nobody else:
 * it is logged, and the others go on.
 */
export class Tenants implements Tenant {
  /** Holds what all of them draw, under their names. */
  readonly container = new Group()
  /** How many of them are still moving in. */
  busy = 0
  readonly #all: { name: string; tenant: Tenant }[] = []

  /** Under names by which their failures are known. */
  moveIn(tenants: Record<string, Tenant>): void {
    for (const [name, tenant] of Object.entries(tenants)) {
      this.#all.push({ name, tenant })
      if (!tenant.container) continue
      tenant.container.name = name
      this.container.add(tenant.container)
    }
  }

  enter(tile: Tile): void {
    this.#tell('enter', tile)
  }

  leave(section: TileSection): void {
    this.#tell('leave', section)
  }

  tick(step: Step): void {
    this.#tell('tick', step)
  }

  raise(lift: number, change: number): void {
    this.#tell('raise', lift, change)
  }

  /** The last one first. They are gone then: a second time there is nobody left. */
  dispose(): void {
    this.#all.reverse()
    this.#tell('dispose')
    this.#all.length = 0
  }

  #tell(news: News, about?: unknown, change?: number): void {
    for (const { name, tenant } of this.#all) {
      try {
        const answer = (tenant[news] as Call | undefined)?.call(tenant, about, change)
        if (!(answer instanceof Promise)) continue
        this.busy++
        answer
          .catch((error) => complain(name, news, error))
          .finally(() => {
            this.busy--
          })
      } catch (error) {
        complain(name, news, error)
      }
    }
  }
}

type News = Exclude<keyof Tenant, 'container'>
type Call = (about?: unknown, change?: number) => unknown

const complain = (name: string, news: News, error: unknown) =>
  console.warn(`[CityGrid] "${name}" failed in "${news}":`, error)
