import { DataTexture, ImageLoader, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from 'three'
import { FOLIAGE_CLUMP_TEXTURE_SIZE, foliagePixelsToBytes, generateFoliageClumpPixels } from './foliagePixels'

export { FOLIAGE_CLUMP_WORLD_SIZE } from './foliagePixels'

const SIZE = FOLIAGE_CLUMP_TEXTURE_SIZE
let texture: DataTexture | null = null

/**
 * The texture of leafy patches by which the colour of the ground is multiplied. All materials share it. It is plain
 * grey, which changes nothing, until it is first drawn; then the image is loaded.
 */
export function getFoliageClumpTexture(): DataTexture {
  if (texture) return texture
  const daubs = new DataTexture(new Uint8ClampedArray(4 * SIZE * SIZE).fill(128), SIZE, SIZE)
  daubs.wrapS = daubs.wrapT = RepeatWrapping
  daubs.magFilter = LinearFilter
  daubs.minFilter = LinearMipmapLinearFilter
  daubs.generateMipmaps = true
  daubs.anisotropy = 2
  daubs.needsUpdate = true
  daubs.onUpdate = () => {
    daubs.onUpdate = null
    void loadDaubs().then((pixels) => {
      daubs.image.data = pixels
      daubs.needsUpdate = true
    })
  }
  texture = daubs
  return daubs
}

/** Loads the image. If that fails, generates the same pixels, which takes a moment. */
async function loadDaubs(): Promise<Uint8ClampedArray> {
  try {
    const image = await new ImageLoader().loadAsync('./images/foliage_clump.webp')
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = SIZE
    const context = canvas.getContext('2d')
    if (!context) throw new Error('no canvas')
    context.drawImage(image, 0, 0, SIZE, SIZE)
    return context.getImageData(0, 0, SIZE, SIZE).data
  } catch {
    return foliagePixelsToBytes(generateFoliageClumpPixels())
  }
}
