import { Group, type MeshStandardMaterial, type PerspectiveCamera } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh } from '@/core/threeKinds'
import type { Scenery } from '@/menu/scenery'
import { readModel } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'

const TREE = './models/tree.glb'
/** Factor for the colours of the model, which make it almost black. */
const BRIGHTNESS = 0.03

/** Creates a single tree close to the viewer, almost black. It is loaded when a look first shows it. */
export function createTree(params: CapsuleParams, _camera: PerspectiveCamera, { resources }: Poster): Scenery {
  const disposables = new Belongings()
  const object = new Group()

  const tree = resources.add('tree', async (path: string, signal) => {
    const { scene: model } = await readModel(path)
    if (signal.aborted) return
    const materials = new Set<MeshStandardMaterial>()
    model.traverse((part) => {
      if (!isMesh(part)) return
      disposables.keep(part.geometry)
      materials.add(part.material as MeshStandardMaterial)
    })
    for (const material of materials) {
      disposables.keep(material).color.multiplyScalar(BRIGHTNESS)
      if (material.map) disposables.keep(material.map)
    }
    enableLayers(object.add(model), FOREGROUND_LAYER)
    makeDraggable(model, 'tree', object)
  })

  return {
    object,
    refresh() {
      object.visible = params.showTree
      object.position.set(params.treeX, params.treeY, params.treeZ)
      object.rotation.y = params.treeRotation
      object.scale.setScalar(params.treeScale)
      tree.request(params.showTree && TREE)
    },
    dispose: () => disposables.dispose(),
  }
}
