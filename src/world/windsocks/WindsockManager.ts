import { DoubleSide, Matrix4, ShaderMaterial, UniformsLib, UniformsUtils } from 'three'
import { Belongings } from '@/core/Belongings'
import { windSystem } from '@/core/wind'
import { worldEdgeUniforms } from '@/render/city/surface'
import { sampleHeightmapWorld, type TileHeights } from '../heights/HeightmapManager'
import { TERRAIN_LEVEL_Y } from '../levels'
import { TileInstances } from '../tenants/TileInstances'
import { createWindsock, POLE_HEIGHT, SEGMENT_LENGTH } from './createWindsock'
import fragmentShader from './windsock.frag.glsl?raw'
import vertexShader from './windsock.vert.glsl?raw'

/**
 * Shows a windsock on every tile. Windsocks turn with the wind, droop when it is weak and flutter when it is strong.
 */
export class WindsockManager {
  readonly #disposables = new Belongings()
  readonly #uniforms = {
    ...UniformsUtils.clone(UniformsLib.fog),
    ...worldEdgeUniforms(),
    time: { value: 0 },
    size: { value: 0.2 },
    cullDistance: { value: 5000 },
    windAngle: { value: 0 },
    windStrength: { value: 0 },
  }
  readonly #material = this.#disposables.keep(
    new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: this.#uniforms,
      defines: { POLE_HEIGHT: POLE_HEIGHT.toFixed(1), SEGMENT_LENGTH: SEGMENT_LENGTH.toFixed(1) },
      fog: true,
      side: DoubleSide,
    }),
  )
  readonly container = this.#disposables.keep(
    new TileInstances(this.#disposables.keep(createWindsock()), this.#material, 1),
  )

  onTileLoaded(tileKey: string, centerX: number, centerZ: number, tileSize: number, heights: TileHeights | null): void {
    const { x, z } = calculateWindsockPosition(centerX, centerZ, tileSize)
    const place = new Matrix4().setPosition(x, TERRAIN_LEVEL_Y + sampleHeightmapWorld(x, z, heights), z)
    this.container.setTile(tileKey, [place])
  }

  onTileUnloaded(tileKey: string): void {
    this.container.removeTile(tileKey)
  }

  /** Updates the windsocks for the current wind. `time` is in seconds. */
  update(time: number): void {
    this.#uniforms.time.value = time
    this.#uniforms.windAngle.value = windSystem.windAngle
    this.#uniforms.windStrength.value = windSystem.getEffectiveStrength()
  }

  // For tuning

  setEnabled(enabled: boolean): void {
    this.container.visible = enabled
  }

  setScale(scale: number): void {
    this.#uniforms.size.value = scale
  }

  /** Windsocks farther away are not drawn, metres. */
  setCullDistance(distance: number): void {
    this.#uniforms.cullDistance.value = distance
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#disposables.dispose()
  }
}

/** Position of a tile's windsock, near one of the tile's corners. It is always the same one. */
export function calculateWindsockPosition(
  centerX: number,
  centerZ: number,
  tileSize: number,
): { x: number; z: number } {
  const chance = Math.abs(43758.5453 * Math.sin(12.9898 * centerX + 78.233 * centerZ))
  const corner = Math.floor(4 * chance) % 4
  return {
    x: centerX + (corner % 2 ? 0.4 : -0.4) * tileSize,
    z: centerZ + (corner > 1 ? 0.4 : -0.4) * tileSize,
  }
}
