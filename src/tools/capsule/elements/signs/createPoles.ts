import {
  CylinderGeometry,
  Group,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PMREMGenerator,
  Scene,
  type Texture,
  Vector3,
  type WebGLRenderTarget,
} from 'three'
import { Belongings } from '@/core/Belongings'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'

const SHORTEST_BRACKET = 0.01

/**
 * Creates two poles, and an arm from the first to each sign. `edges` are objects at the edges of the signs, where the
 * arms end. All parts share one geometry and one material, so that nothing has to be made while the mouse moves them.
 */
export function createPoles(params: CapsuleParams, poster: Poster, edges: readonly Object3D[]): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const tube = disposables.keep(new CylinderGeometry(1, 1, 1, 16))
  const metal = disposables.keep(new MeshStandardMaterial())
  const arms = edges.map(() => new Mesh(tube, metal))
  const [first, second] = [createPole('pole'), createPole('pole2')]
  first.group.add(...arms)
  for (const { group } of [first, second]) enableLayers(group, FOREGROUND_LAYER)
  let generator: PMREMGenerator | undefined
  let mirrored: Scene['background'] = null
  let reflections: WebGLRenderTarget | undefined

  function createPole(name: 'pole' | 'pole2') {
    const bar = new Mesh(tube, metal)
    const group = new Group().add(bar)
    makeDraggable(bar, name, group)
    return { name, bar, group }
  }

  /** Places a pole. A hidden one is removed from the scene, since the mouse would still find it. */
  function placePole({ name, bar, group }: ReturnType<typeof createPole>, isShown: boolean): void {
    if (isShown && !group.parent) object.add(group)
    if (!isShown) group.removeFromParent()
    const [height, radius] = [params[`${name}Height`], params[`${name}Radius`]]
    bar.scale.set(radius, height, radius)
    group.position.set(params[`${name}X`], params[`${name}Y`] + height / 2, params[`${name}Z`])
    group.rotation.set(0, params[`${name}RotY`], params[`${name}RotZ`])
  }

  /** Places an arm at the height of its sign. It is a child of the pole, and turns with it. */
  function placeArm(arm: Mesh, edge: Object3D): void {
    const { bracketRadius, bracketExtension } = params
    const pole = first.group.position
    const end = edge.getWorldPosition(new Vector3())
    const reach = end.x - pole.x
    const length = Math.abs(reach) + bracketExtension
    const height = (edge.parent as Object3D).getWorldPosition(end).y
    arm.visible = params.showBrackets && Math.abs(reach) >= SHORTEST_BRACKET
    arm.position.set((Math.sign(reach) * length) / 2, height - pole.y, 0)
    arm.rotation.z = Math.PI / 2
    arm.scale.set(bracketRadius, length, bracketRadius)
  }

  /** Sets the look of the metal. Chrome without a sky to reflect, as in a logo, would be black. */
  function polishMetal(): void {
    const { poleRealistic, poleColor } = params
    const envMap = poleRealistic ? reflectSky() : null
    metal.setValues(
      poleRealistic
        ? { color: '#8a8a8e', metalness: envMap ? 1 : 0.5, roughness: 0.28, envMap }
        : { color: poleColor, metalness: 0.9, roughness: 0.3, envMap },
    )
  }

  /** Environment map with the current sky, for chrome. Null when the picture has no sky. */
  function reflectSky(): Texture | null {
    const { sky, format, scene, renderer } = poster
    sky.createSkyGradient(format)
    if (scene.background !== mirrored) {
      mirrored = scene.background
      reflections?.dispose()
      reflections = undefined
      generator ??= disposables.keep(new PMREMGenerator(renderer))
      if (mirrored) reflections = generator.fromScene(Object.assign(new Scene(), { background: mirrored }))
    }
    return reflections?.texture ?? null
  }

  return {
    object,
    refresh() {
      const { showPole, showPole2 } = params
      if (showPole || showPole2) polishMetal()
      placePole(first, showPole)
      placePole(second, showPole2)
      for (const [i, arm] of arms.entries()) placeArm(arm, edges[i])
    },
    dispose() {
      disposables.dispose()
      reflections?.dispose()
    },
  }
}
