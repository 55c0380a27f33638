import { DoubleSide, InstancedMesh, Matrix4, ShaderMaterial, UniformsLib, UniformsUtils } from 'three'
import { Belongings } from '@/core/Belongings'
import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import { sampleHeightmapWorld, type TileHeights } from '../heights/HeightmapManager'
import { type Block, InSight, inBlocks } from '../InSight'
import { ORDER_ON_ROADS, STREET_LEVEL_Y } from '../levels'
import fragmentShader from './lamp.frag.glsl?raw'
import vertexShader from './lamp.vert.glsl?raw'
import { createLampModel } from './lampModels'
import { placeLamps } from './placeLamps'
import type { Road } from './Road'

/** How deep a lamp's foot stands below the street's level. */
const LAMP_BASE_DROP = 3.2
/** The edge of a square whose lamps are drawn or left out together, world units. */
const BLOCK = 250
/** Higher than any lamp. */
const REACH = 15
/** From this distance on a post is two pixels wide. World units. */
const DISTANT = 400

/** They are for machines that have frames to spare. */
export const canAffordLamps = (): boolean =>
  buildType !== 'mobile' && !isMobile() && getInitialGraphicsQuality() !== 'low'

/** Lines the streets with lamps. */
export class RoadLamps {
  readonly maxLampsPerTile = 420
  readonly tileLamps = new Map<string, readonly Block[]>()
  readonly #mine = new Belongings()
  readonly material = this.#mine.keep(
    new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: UniformsUtils.clone(UniformsLib.fog),
      fog: true,
      side: DoubleSide,
    }),
  )
  readonly container = this.#mine.keep(new InSight([this.#model(5)], [this.#model(3)], DISTANT))

  onTileLoaded(tileKey: string, roads: readonly Road[], heights: TileHeights | null = null): void {
    const lamps = placeLamps(roads, cityManager.getWorldBounds(), this.maxLampsPerTile)
    if (!lamps.length) return
    const matrix = new Matrix4()
    const blocks = inBlocks(lamps, BLOCK, REACH, ({ x, z, rotY }) => {
      const y = STREET_LEVEL_Y - LAMP_BASE_DROP + sampleHeightmapWorld(x, z, heights)
      return matrix.makeRotationY(rotY).setPosition(x, y, z)
    })
    this.tileLamps.set(tileKey, blocks)
    this.container.take(blocks)
  }

  onTileUnloaded(tileKey: string): void {
    const blocks = this.tileLamps.get(tileKey)
    if (blocks) this.container.groups.delete(blocks)
    this.tileLamps.delete(tileKey)
  }

  dispose(): void {
    this.#mine.dispose()
  }

  #model(sides: number): InstancedMesh {
    const mesh = new InstancedMesh(this.#mine.keep(createLampModel(cityManager.currentCity, sides)), this.material, 0)
    mesh.renderOrder = ORDER_ON_ROADS
    return mesh
  }
}
