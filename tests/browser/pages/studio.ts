import { type Box3, BoxGeometry, Mesh, MeshBasicMaterial, type MeshStandardMaterial, type Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'
import { CapsuleStage } from '@/tools/capsule/CapsuleStage'
import { exportImage, exportPigeonSilhouette, exportTitleSign } from '@/tools/capsule/files/exportImage'
import { createParams } from '@/tools/capsule/params/applyLook'
import type { AspectPreset } from '@/tools/capsule/params/aspectPresets'
import { BUILDING_LAYER, PIGEON_EDGE_LAYER } from '@/tools/capsule/picture/layers'

export { swapPigeonSilhouetteModel } from '@/tools/capsule/elements/silhouette/modelFiles'
export { exportLinuxIcons, exportMacIcon } from '@/tools/capsule/files/exportIcons'
export { exportImage } from '@/tools/capsule/files/exportImage'

const container = document.body.appendChild(document.createElement('div'))
container.style.cssText = 'width: 48px; height: 27px'

/** Opens the studio with a small poster, as `window.poster`. */
export function open(format: AspectPreset): CapsuleStage {
  const params = { ...createParams('Main', 'Arctic'), bloomEnabled: false, showFlyingPigeon: true }
  const stage = new CapsuleStage(container, params, format)
  Object.assign(window, { poster: stage })
  return stage
}

export const waitForPosedPigeon = async (stage: CapsuleStage) => {
  while (!stage.pigeonSilhouette.length) await new Promise(requestAnimationFrame)
}

/**
 * Describes the posed pigeon, so that a test can tell one model or look from another. `left` is the left end of its
 * geometry.
 */
export function posedPigeon({ pigeonSilhouette }: CapsuleStage) {
  const birds: Mesh[] = []
  pigeonSilhouette[0].traverse((part) => {
    if (isMesh(part) && part.layers.isEnabled(PIGEON_EDGE_LAYER)) birds.push(part)
  })
  const [{ material, layers, geometry }] = birds
  const { type, map } = material as MeshStandardMaterial
  geometry.computeBoundingBox()
  return {
    birds: birds.length,
    material: type,
    layer: [0, 3].find((layer) => layers.isEnabled(layer)),
    hasFeathers: Boolean(map),
    left: (geometry.boundingBox as Box3).min.x,
  }
}

function housesOf({ scene }: CapsuleStage): Object3D[] {
  const houses: Object3D[] = []
  scene.traverse((part) => {
    if (isMesh(part) && part.layers.isEnabled(BUILDING_LAYER)) houses.push(part)
  })
  return houses
}

/** Changes the city three times in a row. Returns how many houses there are then, and how wide the city is. */
export async function changeCity(stage: CapsuleStage): Promise<{ count: number; width: number }> {
  for (const city of ['nyc', 'london', 'nyc'] as const) {
    stage.params.cityscapeCity = city
    stage.rebuildScene()
  }
  await stage.resources.whenLoaded()
  await new Promise((resolve) => setTimeout(resolve, 500)) // houses of the first two choices may still arrive
  stage.rebuildScene()
  const places = housesOf(stage).map((house) => house.parent?.position.x ?? 0)
  return { count: places.length, width: Math.max(...places) - Math.min(...places) }
}

/** Shows London twice. Returns what failed to load the first time, and the number of houses after the second. */
export async function goToLondon(stage: CapsuleStage): Promise<[missing: string[], houses: number]> {
  stage.params.cityscapeCity = 'london'
  stage.rebuildScene()
  await stage.resources.whenLoaded()
  const { missing } = stage.resources
  stage.rebuildScene()
  await stage.resources.whenLoaded()
  return [missing, housesOf(stage).length]
}

/**
 * Draws outlines around everything, in two sizes of the window, and then only around pigeons. Returns the WebGL error,
 * 0 if there is none.
 */
export function outlinePigeonsOnly(stage: CapsuleStage): number {
  const gl = stage.renderer.getContext()
  while (gl.getError());
  for (const [width, sceneEdgesPigeonsOnly] of [
    [48, false],
    [40, false],
    [40, true],
  ] as const) {
    container.style.width = `${width}px`
    Object.assign(stage.params, { edgeEnabled: true, sceneEdgesPigeonsOnly })
    stage.rebuildScene()
    stage.draw()
  }
  return gl.getError()
}

/** Brightness of the brightest window, 0 to 255, when `share` of the windows are lit. */
export function glowOf(stage: CapsuleStage, share: number): number {
  const { params, picture, renderer } = stage
  Object.assign(params, { windowWarmth: share, windowCoverage: 1, windowOpacity: 1, windowSize: 0.5 })
  stage.rebuildScene()
  const target = picture.fgMaskTarget
  picture.glow.city?.glowOnly(true)
  picture.drawInto(target, { layer: BUILDING_LAYER })
  picture.glow.city?.glowOnly(false)
  const pixels = new Uint8Array(4 * target.width * target.height)
  renderer.readRenderTargetPixels(target, 0, 0, target.width, target.height, pixels)
  return pixels.reduce((most, value, i) => (i % 4 === 3 ? most : Math.max(most, value)), 0)
}

/** Exports the picture while path tracing is on, and switches that off before the first sample. */
export async function exportUntraced(stage: CapsuleStage): Promise<void> {
  const slowTracer = { samples: 0, renderSample() {}, setScene() {}, dispose() {} }
  Object.assign(stage.pathTracing, { pathTracer: slowTracer })
  stage.params.pathtracingEnabled = true
  const saving = exportImage(stage)
  await new Promise((resolve) => setTimeout(resolve, 100))
  stage.params.pathtracingEnabled = false
  return saving
}

/** Exports a sign, which is a red box before the camera. */
export function exportSign(stage: CapsuleStage): Promise<void> {
  stage.titleSigns = [addBox(stage, 'red')]
  return exportTitleSign(stage, 0)
}

/** Exports the posed pigeon in blue and in the middle, though it is hidden in the poster. */
export async function exportBird(stage: CapsuleStage): Promise<void> {
  await waitForPosedPigeon(stage)
  Object.assign(stage.params, {
    showPigeonSilhouette: false,
    pigeonSilhouetteColor: 'blue',
    pigeonSilhouetteX: 0,
    pigeonSilhouetteY: 0,
    pigeonSilhouetteScale: 4,
  })
  stage.rebuildScene()
  return exportPigeonSilhouette(stage)
}

function addBox({ scene }: CapsuleStage, color: string): Mesh {
  const box = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ color }))
  scene.add(box)
  return box
}

/** Colours of an image in its corner and its middle: red, green, blue and alpha. */
export async function colorsOf(png: string) {
  const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob())
  const context = new OffscreenCanvas(image.width, image.height).getContext('2d') as OffscreenCanvasRenderingContext2D
  context.drawImage(image, 0, 0)
  const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data]
  return { corner: at(0, 0), middle: at(image.width / 2, image.height / 2) }
}
