import { BufferAttribute, BufferGeometry, DoubleSide, Group, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { CityPlan } from '@/procgen/CityPlan'
import { SketchGround } from '../ground/SketchGround'
import { rooftopsOf } from './rooftops'
import { buildTileScene } from './tileScene'

test('a whole city has a roof in nearly every square, and what stands there is as high as the list says', () => {
  const ground = new SketchGround('amsterdam')
  const plan = new CityPlan(1, ground)
  const rooftops = rooftopsOf(plan, ground)
  expect(rooftops.length).toBeGreaterThan(1000)
  expect(new Set(rooftops.map(({ id }) => id)).size).toBe(rooftops.length)

  const [gx, gz] = [3, 2]
  const middle = { x: (gx + 0.5) * plan.tileSize, z: (gz + 0.5) * plan.tileSize }
  const tile = new Group()
  for (const { position, index } of buildTileScene(plan, ground, gx, gz)) {
    const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(position, 3))
    tile.add(new Mesh(geometry.setIndex(new BufferAttribute(index, 1)), new MeshBasicMaterial({ side: DoubleSide })))
  }
  const onTile = rooftops.filter(({ id }) => id.startsWith(`${gx}_${gz}_`))
  expect(onTile.length).toBeGreaterThan(25)
  for (const { id, x, z, ry } of onTile) {
    const above = new Vector3(x - middle.x, 900, z - middle.z)
    const [top] = new Raycaster(above, new Vector3(0, -1, 0)).intersectObject(tile)
    expect(top.point.y - 300, id).toBeCloseTo(ry, 0)
  }
})
