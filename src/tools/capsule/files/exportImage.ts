import { Color, type Object3D } from 'three'
import type { CapsuleStage } from '../CapsuleStage'
import { ALONE_LAYER, enableLayers } from '../picture/layers'
import type { Size } from '../picture/shrinkTo'
import { getHiResExportDimensions } from '../picture/sizes'
import { capture, encode } from './capture'
import { type ImageOptions, imageName, sizeOf, slugifyLabel } from './fileNames'
import { save } from './save'
import { waitForAll } from './waitForAll'

/** Saves the picture in the size of its format, or larger with `hiRes`. A logo has a transparent background. */
export async function exportImage(stage: CapsuleStage, options: ImageOptions = {}): Promise<void> {
  if (!(await waitForAll(stage))) return
  const { format, params, pathTracing, renderer } = stage
  if (pathTracing.isRunning && !options.hiRes) {
    while (pathTracing.isRunning && !pathTracing.pathtracingSamples) await new Promise(requestAnimationFrame)
    if (!pathTracing.pathTracer) return // the studio has been closed
    if (!pathTracing.isRunning || stage.format !== format) return exportImage(stage, options) // it is another picture now
    const name = `capsule_pt${pathTracing.pathtracingSamples}spp_${format.name.toLowerCase()}_${sizeOf(format)}.png`
    return save(await encode(renderer.domElement), name)
  }
  const hidden = options.hideSilhouette ? stage.pigeonSilhouette.filter(({ visible }) => visible) : []
  const stem = params.transparentExport ? 'logo' : 'capsule'
  const draw = () => {
    for (const object of hidden) object.visible = false
    try {
      stage.drawForFile()
    } finally {
      for (const object of hidden) object.visible = true
    }
  }
  await savePicture(stage, options.hiRes ? getHiResExportDimensions(format) : format, draw, (size) =>
    imageName(stem, options, format.name, size),
  )
}

export const exportImageWithoutSilhouetteHiRes = (stage: CapsuleStage): Promise<void> =>
  exportImage(stage, { hideSilhouette: true, hiRes: true })

/** Saves only the posed bird, on white. */
export async function exportPigeonSilhouette(stage: CapsuleStage): Promise<void> {
  const { pigeonSilhouette, format } = stage
  if (!pigeonSilhouette.length) return alert('Pigeon silhouette is not ready yet. Try again in a moment.')
  await savePicture(
    stage,
    getHiResExportDimensions(format),
    () => drawAlone(stage, pigeonSilhouette, new Color('white')),
    (size) => `pigeon_silhouette_hires_${slugifyLabel(format.name)}_${sizeOf(size)}.png`,
  )
}

/** Saves only one sign of the title, on a transparent background. */
export async function exportTitleSign(stage: CapsuleStage, index: 0 | 1, scale = 3): Promise<void> {
  const { titleSigns, format, params } = stage
  const sign = titleSigns[index]
  if (!sign) return alert('Sign is not ready yet. Try again in a moment.')
  const text = [params.sign1Text, params.sign2Text][index] || `sign_${index + 1}`
  await savePicture(
    stage,
    { width: scale * format.width, height: scale * format.height },
    () => drawAlone(stage, [sign], null),
    (size) => `${slugifyLabel(text)}_${slugifyLabel(format.name)}_${sizeOf(size)}.png`,
  )
}

async function savePicture(
  stage: CapsuleStage,
  wanted: Size,
  draw: () => void,
  name: (size: Size) => string,
): Promise<void> {
  const { png, size } = await capture(stage, wanted, draw)
  save(png, name(size))
  if (size.width < Math.floor(wanted.width))
    alert(`The graphics card can't hold ${inWords(wanted)} pixels. The picture has ${inWords(size)}.`)
}

const inWords = ({ width, height }: Size) => `${Math.round(width)} × ${Math.round(height)}`

/** Draws only these objects, in the light of the scene, even if they are hidden. */
function drawAlone(
  { scene, camera, renderer, picture }: CapsuleStage,
  objects: readonly Object3D[],
  ground: Color | null,
): void {
  const { background, fog } = scene
  const { mask } = camera.layers
  const clearAlpha = renderer.getClearAlpha()
  const hidden = objects.filter(({ visible }) => !visible)
  for (const object of objects) enableLayers(object, ALONE_LAYER)
  for (const object of hidden) object.visible = true
  camera.layers.set(ALONE_LAYER)
  scene.background = ground
  if (ground) scene.fog = null
  renderer.setClearAlpha(0)
  try {
    picture.drawPlain()
  } finally {
    renderer.setClearAlpha(clearAlpha)
    Object.assign(scene, { background, fog })
    camera.layers.mask = mask
    for (const object of hidden) object.visible = false
    for (const object of objects) object.traverse(({ layers }) => layers.disable(ALONE_LAYER))
  }
}
