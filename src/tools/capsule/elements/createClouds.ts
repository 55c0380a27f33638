/*
 * Paints cloud pictures on first use and drifts the clouds made from them through the poster.
 * `refresh` requests them while they are wanted, and the finished load calls `refresh` to apply
 * the current parameters. Until then `clouds` is undefined, and updates skip it.
 */
import { Group, type PerspectiveCamera } from 'three'
import { MenuClouds } from '@/menu/clouds/MenuClouds'
import { paintPuffs } from '@/menu/clouds/paintPuffs'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../params/capsuleParams'
import type { Poster } from './Poster'

/** Creates clouds in random places. They are made when a look first shows them. */
export function createClouds(params: CapsuleParams, camera: PerspectiveCamera, { resources }: Poster): Scenery {
  const object = new Group()
  let clouds: MenuClouds | undefined

  const resource = resources.add('clouds', async (_, signal) => {
    // The callback gives the browser a turn through a timer, then throws if the load was
    // cancelled, which ends the painting early.
    const puffs = await paintPuffs(async () => {
      await new Promise((resolve) => setTimeout(resolve))
      signal.throwIfAborted()
    })
    clouds = new MenuClouds(puffs, { baseWidth: 25, baseHeight: 18, minY: 0, maxY: 8 })
    object.add(clouds.object)
    refresh()
  })

  function refresh(): void {
    object.visible = params.showClouds
    object.position.set(params.cloudX, params.cloudY, params.cloudZ)
    clouds?.setOpacity(() => params.cloudOpacity, 0.25, true)
    // The source is just `true`, so hiding and showing finished clouds doesn't paint them again.
    resource.request(params.showClouds)
  }

  return {
    object,
    refresh,
    update(time, dt) {
      clouds?.setViewport(camera.aspect)
      clouds?.update(time, dt)
    },
    dispose: () => clouds?.dispose(),
  }
}
