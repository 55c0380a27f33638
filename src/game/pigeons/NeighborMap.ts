import { GameConstants } from '@/core/GameConstants'
import type { Pigeon } from './Pigeon'

/** Grid that finds neighbours. A cell is as wide as a pigeon sees, so neighbours are in the nine cells around it. */
export class NeighborMap {
  readonly #cells = new Map<number, Pigeon[]>()
  readonly #distances: number[] = [] // squared distances of the neighbours found so far

  /** Sorts the pigeons into cells. Call it about once per second. */
  update(pigeons: readonly Pigeon[]): void {
    for (const [key, cell] of this.#cells) {
      if (cell.length === 0) this.#cells.delete(key) // no pigeon has been in this cell since the last update
      cell.length = 0
    }
    const size = GameConstants.FLOCKING.BOIDS.PERCEPTION_RADIUS
    for (const pigeon of pigeons) {
      if (pigeon.userData.isHit) continue
      const key = cellKey(Math.floor(pigeon.position.x / size), Math.floor(pigeon.position.z / size))
      const cell = this.#cells.get(key)
      if (cell) cell.push(pigeon)
      else this.#cells.set(key, [pigeon])
    }
  }

  /** Fills a pigeon's `neighbors`: a few that are not hit, the nearest first. */
  find(pigeon: Pigeon): readonly Pigeon[] {
    const { neighbors } = pigeon.userData
    let count = 0
    const size = GameConstants.FLOCKING.BOIDS.PERCEPTION_RADIUS
    const x = Math.floor(pigeon.position.x / size)
    const z = Math.floor(pigeon.position.z / size)
    for (let dx = -1; dx <= 1; dx++) {
      for (let dz = -1; dz <= 1; dz++) {
        const cell = this.#cells.get(cellKey(x + dx, z + dz))
        if (cell) count = this.#pickFrom(cell, pigeon, neighbors, count)
      }
    }
    neighbors.length = count // an array that is emptied first would need new memory
    return neighbors
  }

  /** Adds pigeons of a cell to the first `count` neighbours. Returns how many there are then. */
  #pickFrom(cell: readonly Pigeon[], pigeon: Pigeon, neighbors: Pigeon[], count: number): number {
    const { PERCEPTION_RADIUS, MAX_NEIGHBORS } = GameConstants.FLOCKING.BOIDS
    const distances = this.#distances
    const { x, z } = pigeon.position
    let reach = count < MAX_NEIGHBORS ? PERCEPTION_RADIUS ** 2 : distances[MAX_NEIGHBORS - 1]
    for (const other of cell) {
      const distance = (other.position.x - x) ** 2 + (other.position.z - z) ** 2
      if (distance >= reach || other === pigeon || other.userData.isHit || !other.userData.isActive) continue
      let place = Math.min(count, MAX_NEIGHBORS - 1)
      for (; place > 0 && distances[place - 1] > distance; place--) {
        distances[place] = distances[place - 1]
        neighbors[place] = neighbors[place - 1]
      }
      distances[place] = distance
      neighbors[place] = other
      count = Math.min(count + 1, MAX_NEIGHBORS)
      if (count === MAX_NEIGHBORS) reach = distances[MAX_NEIGHBORS - 1]
    }
    return count
  }
}

const cellKey = (x: number, z: number): number => 100_000 * x + z
