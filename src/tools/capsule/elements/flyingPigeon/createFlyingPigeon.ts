/*
 * Loads the bird's model once, brings it to unit size and holds it at a chosen moment of its wing
 * beat. `refresh` requests the model and passes the parameters on to the rim light, the bird and
 * the coo; the latter two exist only after loading, so the load ends with a `refresh` of its own.
 * What the model brought along is collected in `Belongings` and released with the scenery.
 */
import {
  AnimationMixer,
  Box3,
  BoxGeometry,
  Group,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type PerspectiveCamera,
  Vector3,
} from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { Belongings } from '@/core/Belongings'
import { isMesh, isSkinnedMesh } from '@/core/threeKinds'
import type { Scenery } from '@/menu/scenery'
import { readModel } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER, PIGEON_EDGE_LAYER } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'
import { RimLight } from '../rimLight/RimLight'
import { createCooRing } from './createCooRing'

const MODEL = './models/new_pigeon/skinny-test-2.glb'

/** Creates the player's bird, frozen in its wing beat, and its coo. The model is loaded when a look first shows it. */
export function createFlyingPigeon(params: CapsuleParams, _camera: PerspectiveCamera, { resources }: Poster): Scenery {
  const disposables = new Belongings()
  const object = new Group()
  const rimLight = new RimLight(params, 'rimLightIntensity')
  let bird: Scenery | undefined
  let coo: Scenery | undefined

  const model = resources.add('flying pigeon', async (path: string, signal) => {
    const file = await readModel(path)
    if (signal.aborted) return
    bird = disposables.keep(createBird(file, params, rimLight))
    coo = disposables.keep(createCooRing(params))
    object.add(bird.object, coo.object)
    refresh()
  })

  function refresh(): void {
    rimLight.updateRimLight()
    bird?.refresh?.()
    coo?.refresh?.()
    // Called from within the load, this requests the same path again, which starts no second
    // reading.
    model.request(params.showFlyingPigeon && MODEL)
  }

  return { object, refresh, dispose: () => disposables.dispose() }
}

function createBird({ scene, animations }: GLTF, params: CapsuleParams, rimLight: RimLight): Scenery {
  const disposables = new Belongings()
  // Meshes may share a material; the set makes sure that each is prepared and kept once.
  const materials = new Set<MeshStandardMaterial>()
  scene.traverse((part) => {
    if (!isMesh(part)) return
    disposables.keep(part.geometry)
    if (isSkinnedMesh(part)) disposables.keep(part.skeleton)
    part.frustumCulled = false // its bounds are those of the first pose
    materials.add(part.material as MeshStandardMaterial)
  })
  for (const material of materials) {
    disposables.keep(material)
    material.emissiveIntensity = 0.15
    material.metalness = 0
    material.fog = false
    rimLight.shineOn(material)
  }

  // The extra group keeps two transforms apart: `fitIntoUnit` changes the scene, while `refresh`
  // overwrites position and scale of the group.
  const object = new Group().add(scene)
  // Has to happen before `refresh` moves the group, since the box is measured in world
  // coordinates.
  const size = fitIntoUnit(scene)
  object.add(createPickBox(object, size))
  enableLayers(object, FOREGROUND_LAYER, PIGEON_EDGE_LAYER)

  const mixer = new AnimationMixer(scene)
  const [wingBeat] = animations
  // A model without animations leaves `action` undefined and stays in its pose at rest.
  const action = wingBeat && mixer.clipAction(wingBeat).play()

  return {
    object,
    refresh() {
      object.visible = params.showFlyingPigeon
      object.position.set(params.flyingPigeonX, params.flyingPigeonY, params.flyingPigeonZ)
      object.rotation.set(params.flyingPigeonRotX, params.flyingPigeonRotY, params.flyingPigeonRotZ)
      object.scale.setScalar(params.flyingPigeonScale)
      for (const material of materials) {
        material.color.set(params.flyingPigeonColor)
        material.emissive.copy(material.color)
        material.roughness = params.flyingPigeonRoughness
      }
      if (!action) return
      // The parameter is a fraction of the clip: 0.5 of a clip of 2 seconds gives second 1. An
      // update by 0 then applies that pose without moving time on.
      action.time = params.flyingPigeonFrame * wingBeat.duration
      mixer.update(0)
    },
    dispose: () => disposables.dispose(),
  }
}

/** Scales a model so that its longest side is 1, and moves its middle to the origin. Returns the new size. */
function fitIntoUnit(model: Object3D): Vector3 {
  // A model of 4 x 1 x 2 with its middle at (0, 3, 0) gets scale 0.25, and the size returned is 1
  // x 0.25 x 0.5. If it stood at the origin, it moves to (0, -0.75, 0): an object's own scale
  // doesn't affect its position, so the offset has to be scaled too.
  const box = new Box3().setFromObject(model)
  const size = box.getSize(new Vector3())
  const scale = 1 / Math.max(size.x, size.y, size.z)
  model.scale.multiplyScalar(scale)
  model.position.sub(box.getCenter(new Vector3())).multiplyScalar(scale)
  return size.multiplyScalar(scale)
}

/** Creates an invisible box by which the mouse can drag the bird: it would often miss the thin wings. */
function createPickBox(bird: Object3D, { x, y, z }: Vector3): Mesh {
  const box = new Mesh(new BoxGeometry(x, y, z))
  // The raycaster of three.js ignores `visible`, so the box can still be hit although it is never
  // drawn.
  box.visible = false
  makeDraggable(box, 'flyingPigeon', bird)
  return box
}
