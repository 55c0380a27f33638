import { type BufferGeometry, Group, Mesh, Vector3 } from 'three'
import type { Tile } from './tenants/Tenants'

/**
 * A loaded tile of 1000 units with the given water, in a city that a dive has raised by 40. Geometries are placed as in
 * a tile's file.
 */
export function tileWith(water: BufferGeometry[], { gx = 2, gz = 3 } = {}): Tile {
  const city = new Group()
  city.position.y = -150 + 40
  const container = new Group()
  container.position.set(1000 * (gx + 0.5), 0, 1000 * (gz + 0.5))
  const scene = new Group()
  scene.position.y = -150
  const meshes = water.map((shape) => new Mesh(shape))
  for (const mesh of meshes) scene.add(mesh)
  city.add(container.add(scene))
  const tileKey = `14_${100 + gx}_${200 + gz}`
  return {
    section: { gx, gz, tileKey, container, heights: null } as unknown as Tile['section'],
    column: 100 + gx,
    row: 200 + gz,
    center: new Vector3(container.position.x, 0, container.position.z),
    water: meshes,
    lawns: [],
    turn: async () => true,
  }
}
