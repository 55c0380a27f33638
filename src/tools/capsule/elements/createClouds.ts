import { Group, type PerspectiveCamera } from 'three'
import { MenuClouds } from '@/menu/clouds/MenuClouds'
import { paintPuffs } from '@/menu/clouds/paintPuffs'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../params/capsuleParams'

/** They are made when a look first shows them. Each time they lie otherwise. */
export function createClouds(params: CapsuleParams, camera: PerspectiveCamera): Scenery {
  const object = new Group()
  let clouds: MenuClouds | undefined
  let isComing = false
  let isOver = false

  async function create(): Promise<void> {
    isComing = true
    const puffs = await paintPuffs(() => new Promise((resolve) => setTimeout(resolve)))
    if (isOver) return
    clouds = new MenuClouds(puffs, { baseWidth: 25, baseHeight: 18, minY: 0, maxY: 8 })
    object.add(clouds.object)
    refresh()
  }

  function refresh(): void {
    object.visible = params.showClouds
    object.position.set(params.cloudX, params.cloudY, params.cloudZ)
    clouds?.setOpacity(() => params.cloudOpacity, 0.25, true)
    if (params.showClouds && !isComing) void create()
  }

  return {
    object,
    refresh,
    update(time, dt) {
      clouds?.setViewport(camera.aspect)
      clouds?.update(time, dt)
    },
    dispose() {
      isOver = true
      clouds?.dispose()
    },
  }
}
