import { DoubleSide, Group, InstancedMesh, Matrix4, ShaderMaterial, UniformsLib, UniformsUtils } from 'three'
import { Belongings } from '@/core/Belongings'
import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import { sampleHeightmapWorld, type TileHeights } from '../heights/HeightmapManager'
import { ORDER_ON_ROADS, STREET_LEVEL_Y } from '../levels'
import fragmentShader from './lamp.frag.glsl?raw'
import vertexShader from './lamp.vert.glsl?raw'
import { createLampModel } from './lampModels'
import { placeLamps } from './placeLamps'
import type { Road } from './Road'

/** How deep a lamp's foot stands below the street's level. */
const LAMP_BASE_DROP = 3.2

/** They are for machines that have frames to spare. */
export const canAffordLamps = (): boolean =>
  buildType !== 'mobile' && !isMobile() && getInitialGraphicsQuality() !== 'low'

/** Lines the streets with lamps, those of each tile in one draw call. */
export class RoadLamps {
  readonly container = new Group()
  readonly maxLampsPerTile = 420
  readonly tileMeshes = new Map<string, InstancedMesh>()
  readonly #mine = new Belongings()
  readonly geometry = this.#mine.keep(createLampModel(cityManager.currentCity))
  readonly material = this.#mine.keep(
    new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: UniformsUtils.clone(UniformsLib.fog),
      fog: true,
      side: DoubleSide,
    }),
  )

  onTileLoaded(tileKey: string, roads: readonly Road[], heights: TileHeights | null = null): void {
    const lamps = placeLamps(roads, cityManager.getWorldBounds(), this.maxLampsPerTile)
    if (!lamps.length) return
    const mesh = new InstancedMesh(this.geometry, this.material, lamps.length)
    const matrix = new Matrix4()
    lamps.forEach(({ x, z, rotY }, i) => {
      const y = STREET_LEVEL_Y - LAMP_BASE_DROP + sampleHeightmapWorld(x, z, heights)
      mesh.setMatrixAt(i, matrix.makeRotationY(rotY).setPosition(x, y, z))
    })
    mesh.computeBoundingSphere()
    mesh.renderOrder = ORDER_ON_ROADS
    this.tileMeshes.set(tileKey, mesh)
    this.container.add(mesh)
  }

  onTileUnloaded(tileKey: string): void {
    this.tileMeshes.get(tileKey)?.removeFromParent().dispose()
    this.tileMeshes.delete(tileKey)
  }

  dispose(): void {
    for (const tileKey of [...this.tileMeshes.keys()]) this.onTileUnloaded(tileKey)
    this.container.removeFromParent()
    this.#mine.dispose()
  }
}
