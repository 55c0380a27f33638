import { Box3, BoxGeometry, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { materialsOf, meshesOf } from './skins'

/** Scales a loaded model to the bird's size and centres it a little above the bird's position. */
export function fitModel(model: Object3D): void {
  const { TARGET_SIZE, MODEL_Y_OFFSET } = GameConstants.PLAYER
  for (const mesh of meshesOf(model)) {
    mesh.visible = true
    mesh.renderOrder = GameConstants.PIGEON.RENDER_ORDER
  }
  for (const material of materialsOf(model)) {
    Object.assign(material, { fog: false, transparent: true, needsUpdate: true })
  }

  const box = new Box3().setFromObject(model)
  const { x, y, z } = box.getSize(new Vector3())
  model.scale.multiplyScalar(TARGET_SIZE / Math.max(x, y, z))
  const centre = box.setFromObject(model).getCenter(new Vector3())
  model.position.sub(centre)
  model.position.y += MODEL_Y_OFFSET
}

/** Replaces a model that could not be loaded. */
export function greyBox(): Mesh {
  return new Mesh(new BoxGeometry(10, 10, 20), new MeshBasicMaterial({ color: 0x808080 }))
}
