import { BoxGeometry, Mesh, MeshBasicMaterial } from 'three'
import { CapsuleStage } from '@/tools/capsule/CapsuleStage'
import { exportPigeonSilhouette, exportTitleSign } from '@/tools/capsule/files/exportImage'
import { createParams } from '@/tools/capsule/params/applyLook'
import type { AspectPreset } from '@/tools/capsule/params/aspectPresets'

export { exportLinuxIcons, exportMacIcon } from '@/tools/capsule/files/exportIcons'
export { exportImage } from '@/tools/capsule/files/exportImage'

const container = document.body.appendChild(document.createElement('div'))
container.style.cssText = 'width: 48px; height: 27px'

/** A small poster with a red sign and a blue bird before the camera. The bird hides. */
export function open(format: AspectPreset): CapsuleStage {
  const params = { ...createParams('Main', 'Arctic'), bloomEnabled: false, showFlyingPigeon: true }
  const stage = new CapsuleStage(container, params, format)
  Object.assign(window, { poster: stage })
  return stage
}

export const birdsCome = async ({ scene }: CapsuleStage) => {
  while (!scene.getObjectByProperty('renderOrder', 1) || !scene.getObjectByProperty('isSkinnedMesh', true))
    await new Promise(requestAnimationFrame)
}

export function exportSign(stage: CapsuleStage): Promise<void> {
  stage.titleSigns = [addBox(stage, 'red')]
  return exportTitleSign(stage, 0)
}

export function exportBird(stage: CapsuleStage): Promise<void> {
  const bird = addBox(stage, 'blue')
  bird.visible = false
  stage.pigeonSilhouette = [bird]
  return exportPigeonSilhouette(stage)
}

function addBox({ scene }: CapsuleStage, color: string): Mesh {
  const box = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ color }))
  scene.add(box)
  return box
}

export async function colorsOf(png: string) {
  const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob())
  const context = new OffscreenCanvas(image.width, image.height).getContext('2d') as OffscreenCanvasRenderingContext2D
  context.drawImage(image, 0, 0)
  const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data]
  return { corner: at(0, 0), middle: at(image.width / 2, image.height / 2) }
}
