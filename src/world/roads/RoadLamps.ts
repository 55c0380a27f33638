import { DoubleSide, InstancedMesh, Matrix4, ShaderMaterial, UniformsLib, UniformsUtils } from 'three'
import { Belongings } from '@/core/Belongings'
import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import { worldEdgeUniforms } from '@/render/city/surface'
import { sampleHeightmapWorld, type TileHeights } from '../heights/HeightmapManager'
import { type Block, groupIntoBlocks, InSight } from '../InSight'
import { ORDER_ON_ROADS, STREET_LEVEL_Y } from '../levels'
import fragmentShader from './lamp.frag.glsl?raw'
import vertexShader from './lamp.vert.glsl?raw'
import { createLampModel } from './lampModels'
import { placeLamps } from './placeLamps'
import type { Road } from './Road'

/** How far a lamp's foot is below the level of the street, in world units. */
const LAMP_BASE_DROP = 3.2
/** Size of the squares whose lamps are drawn or skipped together, in world units. */
const BLOCK = 250
/** Largest distance from a lamp's foot to any part of it, in world units. */
const REACH = 15
/** Distance in world units from which lamps are drawn with simpler geometry. There a post is two pixels wide. */
const DISTANT = 400

/** Whether the device is fast enough for street lamps. */
export const canAffordLamps = (): boolean =>
  buildType !== 'mobile' && !isMobile() && getInitialGraphicsQuality() !== 'low'

/** The street lamps of all loaded tiles. */
export class RoadLamps {
  readonly maxLampsPerTile = 420
  readonly tileLamps = new Map<string, readonly Block[]>()
  readonly #disposables = new Belongings()
  readonly material = this.#disposables.keep(
    new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: { ...UniformsUtils.clone(UniformsLib.fog), ...worldEdgeUniforms() },
      fog: true,
      side: DoubleSide,
    }),
  )
  readonly container = this.#disposables.keep(
    new InSight({ from: 0, meshes: [this.#model(5)] }, { from: DISTANT, meshes: [this.#model(3)] }),
  )

  onTileLoaded(tileKey: string, roads: readonly Road[], heights: TileHeights | null = null): void {
    const lamps = placeLamps(roads, cityManager.getWorldBounds(), this.maxLampsPerTile)
    if (!lamps.length) return
    const matrix = new Matrix4()
    const blocks = groupIntoBlocks(lamps, BLOCK, REACH, ({ x, z, rotY }) => {
      const y = STREET_LEVEL_Y - LAMP_BASE_DROP + sampleHeightmapWorld(x, z, heights)
      return matrix.makeRotationY(rotY).setPosition(x, y, z)
    })
    this.tileLamps.set(tileKey, blocks)
    this.container.addBlocks(blocks)
  }

  onTileUnloaded(tileKey: string): void {
    const blocks = this.tileLamps.get(tileKey)
    if (blocks) this.container.groups.delete(blocks)
    this.tileLamps.delete(tileKey)
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #model(sides: number): InstancedMesh {
    const mesh = new InstancedMesh(
      this.#disposables.keep(createLampModel(cityManager.currentCity, sides)),
      this.material,
      0,
    )
    mesh.renderOrder = ORDER_ON_ROADS
    return mesh
  }
}
