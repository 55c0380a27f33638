/*
 * Adapts `MenuClouds` to the title scene: `refresh` applies changed parameters, and `update` fits
 * the area to the camera before moving the clouds. The puff texture passes to the clouds and is
 * disposed of with them.
 */
import type { PerspectiveCamera, Texture } from 'three'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import { MenuClouds } from './MenuClouds'

/** Value of `cloudOpacity` at which the layers keep their own opacity. */
const USUAL_OPACITY = 0.85

/** One band of clouds, far behind the city. */
export function createClouds(puffs: Texture, params: MenuParams, camera: PerspectiveCamera): Scenery {
  const clouds = new MenuClouds(puffs, {
    baseWidth: 25,
    baseHeight: 18,
    minY: params.cloudMinY,
    maxY: params.cloudMaxY,
  })
  const { object } = clouds

  function refresh(): void {
    clouds.setBand(params.cloudMinY, params.cloudMaxY)
    // With `cloudOpacity` 0.5, a layer of 0.9 gets 0.5 * 0.9 / 0.85, about 0.53.
    clouds.setOpacity(({ opacity }) => (params.cloudOpacity * opacity) / USUAL_OPACITY, 0.5, true)
    object.position.z = params.cloudZ + 4 + params.cloudZOffset
    object.renderOrder = params.cloudRenderOrder
    object.material.depthTest = params.cloudDepthTest
    object.material.depthWrite = params.cloudDepthWrite
  }
  refresh()

  return {
    object,
    update(time, dt) {
      // Comes before the movement, so that a resized window already counts for the edge at which
      // clouds turn back.
      clouds.setViewport(camera.aspect)
      clouds.update(time, dt)
    },
    refresh,
    dispose: () => clouds.dispose(),
  }
}
