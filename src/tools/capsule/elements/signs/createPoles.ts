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

const UP = new Vector3(0, 1, 0)
const SHORTEST_BRACKET = 0.01

/** Two poles, and from the first an arm to each sign. `edges` are points of the signs: there the arms end. */
export function createPoles(params: CapsuleParams, poster: Poster, edges: readonly Object3D[]): Scenery {
  const [first, second] = [new Group(), new Group()]
  const object = new Group().add(first, second)
  let mine = new Belongings()
  let mirrored: Scene['background'] = null
  let reflections: WebGLRenderTarget | undefined

  /** Chrome mirrors the sky, as it is now. */
  function reflectSky(): Texture | null {
    const { sky, format, scene, renderer } = poster
    sky.createSkyGradient(format)
    if (scene.background !== mirrored) {
      mirrored = scene.background
      reflections?.dispose()
      reflections = undefined
      if (mirrored) {
        const generator = new PMREMGenerator(renderer)
        reflections = generator.fromScene(Object.assign(new Scene(), { background: mirrored }))
        generator.dispose()
      }
    }
    return reflections?.texture ?? null
  }

  function createMetal(): MeshStandardMaterial {
    const { poleRealistic, poleColor } = params
    return new MeshStandardMaterial(
      poleRealistic
        ? { color: '#8a8a8e', metalness: 1, roughness: 0.28, envMap: reflectSky() }
        : { color: poleColor, metalness: 0.9, roughness: 0.3 },
    )
  }

  function createPole(group: Group, pole: 'pole' | 'pole2', metal: MeshStandardMaterial): void {
    const [height, radius] = [params[`${pole}Height`], params[`${pole}Radius`]]
    const bar = new Mesh(mine.keep(new CylinderGeometry(radius, radius, height, 16)), metal)
    makeDraggable(bar, pole, group)
    group.add(bar)
    group.position.set(params[`${pole}X`], params[`${pole}Y`] + height / 2, params[`${pole}Z`])
    group.rotation.set(0, params[`${pole}RotY`], params[`${pole}RotZ`])
  }

  /** Level with its sign, before the pole was turned: it turns with it. */
  function createBracket(edge: Object3D, pole: Group, metal: MeshStandardMaterial): Mesh | undefined {
    const { bracketRadius, bracketExtension } = params
    const end = edge.getWorldPosition(new Vector3())
    const reach = end.x - pole.position.x
    if (Math.abs(reach) < SHORTEST_BRACKET) return
    const length = Math.abs(reach) + bracketExtension
    const bar = new Mesh(mine.keep(new CylinderGeometry(bracketRadius, bracketRadius, length, 8)), metal)
    const height = (edge.parent as Object3D).getWorldPosition(end).y
    bar.position.set((Math.sign(reach) * length) / 2, height - pole.position.y, 0)
    bar.quaternion.setFromUnitVectors(UP, new Vector3(Math.sign(reach), 0, 0))
    return bar
  }

  function clear(): void {
    mine.dispose()
    mine = new Belongings()
    first.clear()
    second.clear()
  }

  return {
    object,
    refresh() {
      clear()
      const { showPole, showPole2, showBrackets } = params
      if (!showPole && !showPole2) return
      const metal = mine.keep(createMetal())
      if (showPole) {
        createPole(first, 'pole', metal)
        for (const edge of showBrackets ? edges : []) {
          const bracket = createBracket(edge, first, metal)
          if (bracket) first.add(bracket)
        }
      }
      if (showPole2) createPole(second, 'pole2', metal)
      enableLayers(object, FOREGROUND_LAYER)
    },
    dispose() {
      clear()
      reflections?.dispose()
    },
  }
}
