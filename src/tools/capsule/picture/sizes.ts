import type { PerspectiveCamera, WebGLRenderer } from 'three'
import { clamp } from '@/core/maths'
import type { SkyBackdrop } from '../sky/SkyBackdrop'
import type { CapsulePicture } from './CapsulePicture'
import type { Size } from './shrinkTo'

/** A format of this size would just fill the page; the others are shown to the same scale. */
const WIDEST: Size = { width: 3840, height: 1240 }
/** Around the preview, for buttons and air. */
const ROOM: Size = { width: 40, height: 200 }
/** On the right. What would lie under it is shown smaller. */
export const PANEL_WIDTH = 320
/** Drawn pixels to one of the page, on plain screens too: outlines are one pixel wide, and would be too thick there. */
const SHARPNESS = 2

/** Pixels of the page for each pixel of the format. */
export function previewScale(page: Size, format: Size): number {
  const width = page.width - ROOM.width
  const height = page.height - ROOM.height
  const free = width - PANEL_WIDTH
  return clamp(Math.min(width / WIDEST.width, height / WIDEST.height, free / format.width), 0.02, 1)
}

/** Four times the format, and at least 4096 wide. Not in whole pixels yet. */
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

/** Everything that depends on the picture's size, for the page and for a file alike. In drawn pixels. */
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
