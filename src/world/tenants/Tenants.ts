import { Group, type Mesh, type Object3D, type Vector3 } from 'three'
import type { TileSection, TileTurn } from '../tileSection'

/**
 * Something that exists on the city's tiles, such as traffic, lamps or buoys. It implements only those members that it
 * needs.
 */
export interface Tenant {
  /** Everything that the tenant draws. It is added to the city's container. */
  readonly container?: Object3D
  /** Called when a tile is finished. The result is not awaited. Await `tile.turn()` between two pieces of work. */
  enter?(tile: Tile): unknown
  /**
   * Called when a tile is removed, shortly before its meshes are freed. Also called for a section whose tile was never
   * finished.
   */
  leave?(section: TileSection): unknown
  /** Called in every frame of the game, except while it is paused. */
  tick?(step: Step): unknown
  /**
   * Called when a dive has raised the city to `lift` metres, which is `change` more than before. Only needed for
   * objects that are added directly to the scene. Put new ones at the height `city._swoopOffset`, since a tile may be
   * finished during a dive.
   */
  raise?(lift: number, change: number): unknown
  /** Called at the end of a game. `leave` is not called for the tiles that still exist. */
  dispose?(): unknown
}

/** A finished tile. */
export interface Tile {
  readonly section: TileSection
  /** Column of the tile on the map: 8186 in "14_8186_5447". */
  readonly column: number
  /** Row of the tile on the map: 5447 in "14_8186_5447". */
  readonly row: number
  /** Centre of the tile in the world, at height 0. */
  readonly center: Vector3
  /** The meshes of the tile's water. */
  readonly water: readonly Mesh[]
  /** The meshes of the tile's parks and gardens. */
  readonly lawns: readonly Mesh[]
  readonly turn: TileTurn
}

/** What tenants are told in each frame. The same object is used again in the next frame: don't store it. */
export interface Step {
  /** Seconds since the last frame. */
  dt: number
  /** Seconds on the clock that animates all surfaces of the city. */
  time: number
  camera: Vector3
  bird: Vector3
}

/**
 * Passes every event to all tenants, in the order in which they were added. If a tenant fails, at once or in a promise,
 * the error is logged and the others go on.
 */
export class Tenants implements Tenant {
  /** Holds the containers of all tenants, under their names. */
  readonly container = new Group()
  /** Number of calls of tenants that have not finished yet. */
  busy = 0
  readonly #all: { name: string; tenant: Tenant }[] = []

  /** Adds tenants. Their names appear in error messages. */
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

  /** Disposes of all tenants, the last one first, and removes them. A second call does nothing. */
  dispose(): void {
    this.#all.reverse()
    this.#tell('dispose')
    this.#all.length = 0
  }

  #tell(event: EventName, about?: unknown, change?: number): void {
    for (const { name, tenant } of this.#all) {
      try {
        const answer = (tenant[event] as Call | undefined)?.call(tenant, about, change)
        if (!(answer instanceof Promise)) continue
        this.busy++
        answer
          .catch((error) => complain(name, event, error))
          .finally(() => {
            this.busy--
          })
      } catch (error) {
        complain(name, event, error)
      }
    }
  }
}

type EventName = Exclude<keyof Tenant, 'container'>
type Call = (about?: unknown, change?: number) => unknown

const complain = (name: string, event: EventName, error: unknown) =>
  console.warn(`[CityGrid] "${name}" failed in "${event}":`, error)
