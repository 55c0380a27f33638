import { type BufferGeometry, Group, type PerspectiveCamera } from 'three'
import { type FlockOptions, MenuPigeonFlock } from '@/menu/birds/MenuPigeonFlock'
import type { Scenery } from '@/menu/scenery'
import { readModel, shapeOf } from '@/render/models'
import type { CapsuleParams } from '../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER, PIGEON_EDGE_LAYER } from '../picture/layers'
import type { Poster } from './Poster'

const BIRD = './models/untitled2.glb'

/**
 * The three flocks: far away, in front of the signs, and close to the viewer. Their depth is fixed: `pigeonZ`,
 * `pigeonSpreadZ` and the like have no effect.
 */
const FLOCKS = [
  { name: 'pigeon', isOn: 'showPigeons', depth: [-10, -3], speedRange: { min: 0.3, max: 0.5 } },
  { name: 'fgPigeon', isOn: 'showForegroundPigeons', depth: [-2, 3], speedRange: { min: 0.8, max: 1.4 } },
  { name: 'closePigeon', isOn: 'showClosePigeons', depth: [-1, 2], speedRange: { min: 1.2, max: 2 } },
] as const

/**
 * Creates three flocks of pigeons. The same parameters always give the same birds in the same places. A flock is kept
 * when it is hidden.
 */
export function createFlocks(params: CapsuleParams, _camera: PerspectiveCamera, { resources }: Poster): Scenery {
  const object = new Group()
  const flocks = new Map<string, MenuPigeonFlock>()
  /**
   * Shape of a pigeon. Null when its model could not be read: cones replace it then. Undefined before it was loaded.
   */
  let bird: BufferGeometry | null | undefined
  let made = ''

  function clear(): void {
    for (const flock of flocks.values()) flock.dispose()
    flocks.clear()
    object.clear()
  }

  const birds = resources.add('flocks', async (path: string, signal) => {
    const reading = readModel(path)
    const model = await reading.catch(() => null)
    if (signal.aborted) return
    clear()
    bird = shapeOf(model?.scene ?? null)
    refresh()
    await reading // rejects if there is no model
  })

  function refresh(): void {
    birds.request(FLOCKS.some(({ isOn }) => params[isOn]) && BIRD)
    if (bird === undefined) return
    const plans = FLOCKS.map((flock) => planFlock(params, flock))
    const wanted = JSON.stringify(plans)
    if (wanted !== made) clear()
    made = wanted
    for (const [i, { name, isOn }] of FLOCKS.entries()) {
      let flock = flocks.get(name)
      if (!flock && params[isOn]) {
        flock = new MenuPigeonFlock(bird, plans[i])
        enableLayers(flock.object, FOREGROUND_LAYER, PIGEON_EDGE_LAYER)
        flocks.set(name, flock)
        object.add(flock.object)
      }
      if (flock) flock.object.visible = params[isOn]
    }
  }

  return {
    object,
    refresh,
    update(time, dt) {
      for (const flock of flocks.values()) flock.update(time, dt)
    },
    dispose() {
      clear()
      bird?.dispose()
    },
  }
}

function planFlock(params: CapsuleParams, { name, depth, speedRange }: (typeof FLOCKS)[number]): FlockOptions {
  const [x, y] = [params[`${name}X`], params[`${name}Y`]]
  const [width, height] = [params[`${name}SpreadX`], params[`${name}SpreadY`]]
  return {
    seed: params[`${name}Seed`],
    pigeonCount: params[`${name}Count`],
    scale: params[`${name}Scale`],
    space: [
      [x - width / 2, y - height / 2, depth[0]],
      [x + width / 2, y + height / 2, depth[1]],
    ],
    speedRange,
  }
}
