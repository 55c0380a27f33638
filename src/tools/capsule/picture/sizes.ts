import type { PerspectiveCamera, WebGLRenderer } from 'three'
import { clamp } from '@/core/maths'
import type { SkyBackdrop } from '../sky/SkyBackdrop'
import type { CapsulePicture } from './CapsulePicture'
import type { Size } from './shrinkTo'

/** The format that just fills the page. All others are shown to the same scale. */
const WIDEST: Size = { width: 3840, height: 1240 }
/** Space around the preview for buttons and margins, pixels. */
const ROOM: Size = { width: 40, height: 200 }
/** Width of the panel on the right, pixels. Previews that it would cover are shown smaller. */
export const PANEL_WIDTH = 320
/**
 * Drawn pixels for each pixel of the page. More than one on all screens, since outlines are one drawn pixel wide and
 * would look too thick.
 */
const SHARPNESS = 2

/** Pixels of the page for each pixel of the format. */
export function previewScale(page: Size, format: Size): number {
  const width = page.width - ROOM.width
  const height = page.height - ROOM.height
  const free = width - PANEL_WIDTH
  return clamp(Math.min(width / WIDEST.width, height / WIDEST.height, free / format.width), 0.02, 1)
}

/** Size of a large file: four times the format, and at least 4096 pixels wide. Not yet rounded to whole pixels. */
export function getHiResExportDimensions({ width, height }: Size): Size {
  const factor = Math.max(4, 4096 / width)
  return { width: factor * width, height: factor * height }
}

interface Sized {
  readonly renderer: WebGLRenderer
  readonly camera: PerspectiveCamera
  readonly picture: CapsulePicture
  readonly sky: SkyBackdrop
  readonly format: Size
}

/** Sets the picture's size in drawn pixels, for the page or for a file. */
export function resize({ renderer, camera, picture, sky, format }: Sized, { width, height }: Size): void {
  camera.aspect = width / height
  camera.updateProjectionMatrix()
  renderer.setSize(width, height, false)
  picture.setSize(width, height, format)
  sky.setSize(width, height)
}

export function resizeToPage(stage: Sized, { clientWidth, clientHeight }: HTMLElement): void {
  const pixels = (length: number) => Math.max(1, Math.floor(length * SHARPNESS))
  resize(stage, { width: pixels(clientWidth), height: pixels(clientHeight) })
}
