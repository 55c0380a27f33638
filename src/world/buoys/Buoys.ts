import {
  type BufferGeometry,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Matrix4,
  ShaderMaterial,
  UniformsLib,
  UniformsUtils,
  Vector3,
} from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import type { Tile } from '../tenants/Tenants'
import { TileInstances } from '../tenants/TileInstances'
import fragmentShader from './buoy.frag.glsl?raw'
import vertexShader from './buoy.vert.glsl?raw'
import { MOST_BUOYS, placeBuoys } from './placeBuoys'

const size = new Vector3().setScalar(1.8)

/** Red buoys that bob and sway on the water. */
export class Buoys {
  readonly #mine = new Belongings()
  readonly container = this.#mine.keep(
    new TileInstances(this.#mine.keep(createBuoy()), this.#mine.keep(createMaterial()), MOST_BUOYS),
  )

  createBuoysForTile({ section: { tileKey, container }, column, row, water }: Tile, tileSize: number): void {
    container.updateWorldMatrix(true, true)
    const fromWorld = container.matrixWorld.clone().invert()
    const toTile = ({ matrixWorld }: { matrixWorld: Matrix4 }) => new Matrix4().multiplyMatrices(fromWorld, matrixWorld)
    const places = placeBuoys(water, { column, row }, tileSize, toTile).map(({ x, y, z }) => {
      const turn = 2 * Math.PI * seededRandom(37.1 * x + 59.3 * z)
      const place = new Matrix4().makeRotationY(turn).scale(size)
      return place.setPosition(x, y + 1, z).premultiply(container.matrix)
    })
    this.container.settle(tileKey, places)
  }

  removeFromTile(tileKey: string): void {
    this.container.leave(tileKey)
  }

  /** `time` is seconds. */
  update(time: number): void {
    this.container.material.uniforms.time.value = time
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#mine.dispose()
  }
}

function createBuoy(): BufferGeometry {
  const paint = (shape: BufferGeometry, color: readonly number[]) => {
    const colors = Array.from({ length: shape.getAttribute('position').count }, () => color).flat()
    return shape.setAttribute('color', new Float32BufferAttribute(colors, 3))
  }
  const parts = [
    paint(new CylinderGeometry(2.5, 1.5, 5, 6).translate(0, 2.5, 0), [0.85, 0.15, 0.1]),
    paint(new CylinderGeometry(0.3, 0.3, 6, 4).translate(0, 8, 0), [0.3, 0.3, 0.3]),
  ]
  const buoy = mergeGeometries(parts)
  for (const part of parts) part.dispose()
  return buoy
}

const createMaterial = () =>
  new ShaderMaterial({
    vertexShader,
    fragmentShader,
    uniforms: { ...UniformsUtils.clone(UniformsLib.fog), time: { value: 0 } },
    fog: true,
    side: DoubleSide,
  })
