import { createCanvas, ImageData } from '@napi-rs/canvas'
import {
  foliagePixelsToBytes,
  generateFoliageClumpPixels,
  FOLIAGE_CLUMP_TEXTURE_SIZE as SIZE,
} from '@/render/textures/foliagePixels'

/** The leafy daubs that the game lays over grass: factors, not colours, so not one may be lost. */
export async function foliageClump(): Promise<Uint8Array> {
  const canvas = createCanvas(SIZE, SIZE)
  canvas
    .getContext('2d')
    .putImageData(new ImageData(foliagePixelsToBytes(generateFoliageClumpPixels()), SIZE, SIZE), 0, 0)
  return canvas.encode('webp', 100) // at 100 nothing is lost
}
