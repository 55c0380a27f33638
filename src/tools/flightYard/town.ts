/*
 * Builds still scenery: one ground plane and 57 × 57 boxes that share a geometry and a material in
 * one instanced mesh, placed by a generator with a fixed seed, so every call gives the same town.
 */
import {
  BoxGeometry,
  Color,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshLambertMaterial,
  PlaneGeometry,
  Vector3,
} from 'three'
import { mulberry32 } from '@/core/prng'

const SIZE = 4000
const BLOCK = 70

/**
 * Builds a town of boxes: houses in blocks, and a few towers as high as the bird. Its ground has the height of the
 * game's.
 */
export function buildTown(): Group {
  const ground = new Mesh(new PlaneGeometry(SIZE, SIZE), new MeshLambertMaterial({ color: 0x8f9a86 }))
  ground.rotation.x = -Math.PI / 2
  const town = new Group().add(ground, buildHouses())
  town.position.y = -300
  return town
}

function buildHouses(): InstancedMesh {
  const random = mulberry32(7)
  const rows = Math.floor(SIZE / BLOCK)
  // The shift puts the foot of the box at y = 0, so scaling by a height makes it grow upward from
  // the ground.
  const houses = new InstancedMesh(new BoxGeometry().translate(0, 0.5, 0), new MeshLambertMaterial(), rows * rows)
  const place = new Matrix4()
  const spot = new Vector3()
  const colour = new Color()
  for (let i = 0; i < rows * rows; i++) {
    const height = random() < 0.04 ? 180 + 120 * random() : 30 + 70 * random()
    spot.set((i % rows) - rows / 2, 0, Math.floor(i / rows) - rows / 2).multiplyScalar(BLOCK)
    // Sides below 54 leave a gap of at least 16 between neighbours.
    place.makeScale(30 + 24 * random(), height, 30 + 24 * random()).setPosition(spot)
    houses.setMatrixAt(i, place)
    houses.setColorAt(i, colour.setHSL(0.06 + 0.05 * random(), 0.25, 0.55 + 0.25 * random()))
  }
  return houses
}
