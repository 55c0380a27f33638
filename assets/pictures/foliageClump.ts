import { createCanvas, ImageData } from '@napi-rs/canvas'
import {
  foliagePixelsToBytes,
  generateFoliageClumpPixels,
  FOLIAGE_CLUMP_TEXTURE_SIZE as SIZE,
} from '@/render/textures/foliagePixels'

/**
 * The texture of leaves that the game lays over grass. It holds factors, not colours, so that it must be stored without
 * loss.
 */
export async function foliageClump(): Promise<Uint8Array> {
  const canvas = createCanvas(SIZE, SIZE)
  canvas
    .getContext('2d')
    .putImageData(new ImageData(foliagePixelsToBytes(generateFoliageClumpPixels()), SIZE, SIZE), 0, 0)
  return canvas.encode('webp', 100) // 100 is lossless
}
