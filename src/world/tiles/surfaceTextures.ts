import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from 'three'
import type { CityId } from '@/core/cities/types'
import { mix } from '@/core/maths'
import type { SurfaceTextures } from '@/render/city/surface'
import { fillGradientNoise, fillWhiteNoise } from '@/render/textures/noiseFills'

/** Creates the textures that make surfaces uneven. They hold plain values and have no colour space. */
export function createSurfaceTextures(city: CityId): SurfaceTextures {
  return {
    aoTexture: tiling(picture(256, 256, paint(256, 256, softSpots()))),
    gradientTexture: picture(1, 128, paint(1, 128, verticalGradient)),
    noiseTexture: createNoiseTexture(city),
  }
}

export function createNoiseTexture(city: CityId): DataTexture {
  const noise = blank(128, 128)
  if (city === 'procedural') fillGradientNoise({ data: noise }, 128)
  else fillWhiteNoise({ data: noise })
  return tiling(picture(128, 128, noise))
}

type Rgb = readonly [red: number, green: number, blue: number]

const blank = (width: number, height: number) => new Uint8ClampedArray(4 * width * height).fill(255)

/** Creates the pixels of a picture. `colorAt` returns the colour of a pixel; row 0 is at the bottom. */
function paint(width: number, height: number, colorAt: (x: number, y: number) => Rgb): Uint8ClampedArray<ArrayBuffer> {
  const pixels = blank(width, height)
  for (let i = 0; i < width * height; i++) pixels.set(colorAt(i % width, Math.floor(i / width)), 4 * i)
  return pixels
}

function picture(width: number, height: number, pixels: Uint8ClampedArray<ArrayBuffer>): DataTexture {
  const texture = new DataTexture(pixels, width, height)
  texture.minFilter = texture.magFilter = LinearFilter
  texture.needsUpdate = true
  return texture
}

function tiling(texture: DataTexture): DataTexture {
  texture.wrapS = texture.wrapT = RepeatWrapping
  texture.minFilter = LinearMipmapLinearFilter
  texture.generateMipmaps = true
  return texture
}

/** Colours of a white picture with five random, soft, grey discs. */
function softSpots(): (x: number, y: number) => Rgb {
  const spots = Array.from({ length: 5 }, () => ({
    x: 256 * Math.random(),
    y: 256 * Math.random(),
    radius: 50 + 100 * Math.random(),
    opacity: 0.3 + 0.4 * Math.random(),
  }))
  return (x, y) => {
    let light = 1
    for (const spot of spots) {
      const out = Math.min(1, Math.hypot(x + 0.5 - spot.x, y + 0.5 - spot.y) / spot.radius)
      const opacity = spot.opacity + (0.1 - spot.opacity) * out
      light *= 1 - opacity * out * (1 - 150 / 255)
    }
    return [255 * light, 255 * light, 255 * light]
  }
}

const GRADIENT: readonly { at: number; color: Rgb }[] = [
  { at: 0, color: [60, 65, 75] },
  { at: 0.3, color: [120, 125, 135] },
  { at: 0.7, color: [160, 165, 175] },
  { at: 1, color: [210, 215, 225] },
]

/** Colours for the height on a wall: dark at its foot, light at its top. */
function verticalGradient(_x: number, y: number): Rgb {
  const height = (y + 0.5) / 128
  const next = GRADIENT.findIndex(({ at }) => at >= height)
  const [from, to] = [GRADIENT[next - 1], GRADIENT[next]]
  const share = (height - from.at) / (to.at - from.at)
  const channel = (at: 0 | 1 | 2) => mix(from.color[at], to.color[at], share)
  return [channel(0), channel(1), channel(2)]
}
