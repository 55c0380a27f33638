import { Mesh, type Object3D, type PerspectiveCamera, Vector3 } from 'three'
import { CapsuleStage } from '@/tools/capsule/CapsuleStage'
import { applyPreset, createParams } from '@/tools/capsule/params/applyLook'
import { type AspectPreset, aspectPresets } from '@/tools/capsule/params/aspectPresets'

/** Length of the longer side of each picture, in pixels. */
const SIZE = 192

const container = document.body.appendChild(document.createElement('div'))
const params = createParams('Main', 'Arctic')
const stage = new CapsuleStage(container, params, aspectPresets[0])
export const isReady = () => stage.titleSigns.length > 0

/**
 * Draws the poster in this format, and measures both signs. `reach` is how far a sign extends from the middle of the
 * picture, whose edge is at 1; `paper` is how bright its paper is, from 0 to 255.
 */
export function readSigns(preset: string) {
  const format = aspectPresets.find(({ name }) => name === preset) as AspectPreset
  const scale = SIZE / Math.max(format.width, format.height)
  Object.assign(container.style, { width: `${scale * format.width}px`, height: `${scale * format.height}px` })
  applyPreset(params, preset, 'Arctic')
  params.enablePostprocessing = false
  stage.format = format
  stage.rebuildScene()
  stage.draw()
  return stage.titleSigns.map((sign, i) => {
    const [edge] = sign.children // the left end of the sign; border, margin and padding follow, then the text
    const room = [params.sign1TextPadding, params.sign2TextPadding][i] as number
    const paper = edge.localToWorld(new Vector3(params.borderWidth + (0.65 * room) / 512))
    return { reach: reachOf(sign, stage.camera), paper: brightnessAt(paper.project(stage.camera)) }
  })
}

function reachOf(sign: Object3D, camera: PerspectiveCamera): number {
  let reach = 0
  sign.traverse((part) => {
    if (!(part instanceof Mesh)) return
    const { position } = part.geometry.attributes
    for (let i = 0; i < position.count; i++) {
      const { x, y } = part.localToWorld(new Vector3().fromBufferAttribute(position, i)).project(camera)
      reach = Math.max(reach, Math.abs(x), Math.abs(y))
    }
  })
  return reach
}

function brightnessAt({ x, y }: Vector3): number {
  const picture = stage.renderer.domElement
  const context = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D
  context.drawImage(picture, -Math.floor(((x + 1) / 2) * picture.width), -Math.floor(((1 - y) / 2) * picture.height))
  const [red, green, blue] = context.getImageData(0, 0, 1, 1).data
  return (red + green + blue) / 3
}
