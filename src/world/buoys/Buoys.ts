import { CylinderGeometry, Matrix4, ShaderMaterial, UniformsLib, UniformsUtils, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { seededRandom } from '@/core/prng'
import { worldEdgeUniforms } from '@/render/city/surface'
import { sampleHeightmapWorld } from '../heights/HeightmapManager'
import { fill, mergeShapes } from '../shapes'
import type { Tile } from '../tenants/Tenants'
import { TileInstances } from '../tenants/TileInstances'
import fragmentShader from './buoy.frag.glsl?raw'
import vertexShader from './buoy.vert.glsl?raw'
import { MOST_BUOYS, placeBuoys } from './placeBuoys'

const size = new Vector3().setScalar(1.8)

/** Red buoys that bob and sway on the water. */
export class Buoys {
  readonly #disposables = new Belongings()
  readonly container = this.#disposables.keep(
    new TileInstances(this.#disposables.keep(createBuoy()), this.#disposables.keep(createMaterial()), MOST_BUOYS),
  )

  createBuoysForTile({ section: { tileKey, container, heights }, column, row, water }: Tile, tileSize: number): void {
    container.updateWorldMatrix(true, true)
    const fromWorld = container.matrixWorld.clone().invert()
    const toTile = ({ matrixWorld }: { matrixWorld: Matrix4 }) => new Matrix4().multiplyMatrices(fromWorld, matrixWorld)
    const places = placeBuoys(water, { column, row }, tileSize, toTile).map((place) => {
      const turn = 2 * Math.PI * seededRandom(37.1 * place.x + 59.3 * place.z)
      const { x, y, z } = place.add(container.position)
      const hill = sampleHeightmapWorld(x, z, heights)
      return new Matrix4()
        .makeRotationY(turn)
        .scale(size)
        .setPosition(x, y + hill + 1, z)
    })
    this.container.setTile(tileKey, places)
  }

  removeFromTile(tileKey: string): void {
    this.container.removeTile(tileKey)
  }

  /** Moves the buoys. `time` is in seconds. */
  update(time: number): void {
    this.container.material.uniforms.time.value = time
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#disposables.dispose()
  }
}

const createBuoy = () =>
  mergeShapes([
    fill(new CylinderGeometry(2.5, 1.5, 5, 6).translate(0, 2.5, 0), 'color', [0.85, 0.15, 0.1]),
    fill(new CylinderGeometry(0.3, 0.3, 6, 4).translate(0, 8, 0), 'color', [0.3, 0.3, 0.3]),
  ])

const createMaterial = () =>
  new ShaderMaterial({
    vertexShader,
    fragmentShader,
    uniforms: {
      ...UniformsUtils.clone(UniformsLib.fog),
      ...worldEdgeUniforms(),
      time: { value: 0 },
    },
    fog: true,
    transparent: true,
  })
