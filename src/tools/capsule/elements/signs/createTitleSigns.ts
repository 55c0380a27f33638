import { Group, Object3D, type PerspectiveCamera } from 'three'
import { Belongings } from '@/core/Belongings'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import { signDefaults } from '../../params/defaults/signs'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'
import { RimLight } from '../rimLight/RimLight'
import { createBoard } from './createBoard'
import { createLetters } from './createLetters'
import { createPoles } from './createPoles'
import { planSign, type SignName } from './SignPlan'
import { resolveSignTextStyle } from './typography'

const SIGNS: readonly SignName[] = ['sign1', 'sign2']
/**
 * Parameters that only move, turn or resize signs and poles. After a change of any other one, the signs are made again.
 */
const TRANSFORM_PARAMS = /^sign[12]([XYZ]|Rot[XYZ]|Scale)$|^signScale$|pole|bracket/i
const REBUILD_PARAMS = Object.keys(signDefaults).filter(
  (key) => !TRANSFORM_PARAMS.test(key),
) as (keyof typeof signDefaults)[]
/** Distance from the front of a board to its letters. */
const LETTER_GAP = 0.03

/** Creates two signs with the title, and their poles. They appear when their fonts are loaded. */
export function createTitleSigns(params: CapsuleParams, camera: PerspectiveCamera, poster: Poster): Scenery {
  const rimLight = new RimLight(params, 'rimLightSignIntensity')
  const signs = SIGNS.map((name) => Object.assign(new Group(), { name }))
  const edges = SIGNS.map(() => new Object3D())
  const poles = createPoles(params, poster, edges)
  const object = new Group().add(...signs, poles.object)
  let disposables = new Belongings()

  function createSign(sign: Group, edge: Object3D): void {
    const plan = planSign(params, sign.name as SignName)
    edge.position.x = -plan.width / 2 - params.borderWidth
    sign.clear()
    sign.add(edge)
    const isOnlyText = params.signStyle === 'chunky3DText'
    const standsOut = isOnlyText || params.signStyle === 'chunky3DOnStreetSign'
    if (!isOnlyText) sign.add(createBoard(params, plan, !standsOut, rimLight, disposables))
    if (standsOut) {
      const letters = createLetters(params, plan, disposables)
      letters.position.z = LETTER_GAP
      sign.add(letters)
    }
    makeDraggable(sign, 'sign', sign)
  }

  /** Makes the signs. Fonts that are loaded already are not waited for, so that a picture can be saved at once. */
  const boards = poster.resources.add('title signs', async (_, signal) => {
    const fonts = SIGNS.map((sign) => [resolveSignTextStyle(params, sign).font, params[`${sign}Text`]] as const)
    if (!fonts.every(([font, text]) => document.fonts.check(font, text)))
      await Promise.allSettled(fonts.map(([font, text]) => document.fonts.load(font, text)))
    if (signal.aborted) return
    const before = disposables
    disposables = new Belongings()
    for (const [i, sign] of signs.entries()) createSign(sign, edges[i])
    poster.renderer.compile(object, camera, poster.scene) // before the old signs and their shaders are freed
    before.dispose()
    poster.titleSigns = signs
    updateSignTransforms()
  })

  function updateSignTransforms(): void {
    for (const [i, sign] of signs.entries()) {
      const name = SIGNS[i]
      sign.visible = params.showSigns
      sign.position.set(params[`${name}X`], params[`${name}Y`], params[`${name}Z`])
      sign.rotation.set(params[`${name}RotX`], params[`${name}RotY`], params[`${name}RotZ`])
      sign.scale.setScalar(params.signScale * params[`${name}Scale`])
    }
    poles.refresh?.()
  }

  return {
    object,
    refresh() {
      rimLight.updateRimLight()
      boards.request(JSON.stringify(REBUILD_PARAMS.map((key) => params[key])))
      if (poster.titleSigns.length) updateSignTransforms()
    },
    dispose() {
      disposables.dispose()
      poles.dispose()
    },
  }
}
