import { hash } from './noise'

/** A picture in linear light: three numbers a pixel, without an upper limit. */
export interface Exposure {
  width: number
  height: number
  light: Float32Array
}

/** Lets light above `threshold` spill over its surroundings. */
export function bloom({ width, height, light }: Exposure, threshold: number, strength: number): void {
  const scale = 4
  const [w, h] = [Math.ceil(width / scale), Math.ceil(height / scale)]
  let glow: Float32Array = new Float32Array(w * h * 3)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      for (let i = 0; i < 3; i++) {
        const over = Math.min(4, light[(y * width + x) * 3 + i] - threshold)
        if (over > 0) glow[((y >> 2) * w + (x >> 2)) * 3 + i] += over / (scale * scale)
      }
  for (const radius of [3, 9, 9]) glow = blur(blur(glow, w, h, radius, 3, w * 3), h, w, radius, w * 3, 3)
  for (let y = 0; y < height; y++) {
    const v = Math.min(h - 1.001, Math.max(0, (y + 0.5) / scale - 0.5))
    const row = Math.floor(v)
    for (let x = 0; x < width; x++) {
      const u = Math.min(w - 1.001, Math.max(0, (x + 0.5) / scale - 0.5))
      const column = Math.floor(u)
      const at = (row * w + column) * 3
      for (let i = 0; i < 3; i++) {
        const upper = glow[at + i] + (u - column) * (glow[at + 3 + i] - glow[at + i])
        const lower = glow[at + w * 3 + i] + (u - column) * (glow[at + w * 3 + 3 + i] - glow[at + w * 3 + i])
        light[(y * width + x) * 3 + i] += strength * (upper + (v - row) * (lower - upper))
      }
    }
  }
}

/** Blurs along lines of `count` pixels that lie `step` apart, with a running mean. */
function blur(
  input: Float32Array,
  count: number,
  lines: number,
  radius: number,
  step: number,
  line: number,
): Float32Array {
  const output = new Float32Array(input.length)
  const share = 1 / (2 * radius + 1)
  for (let number = 0; number < lines; number++)
    for (let i = 0; i < 3; i++) {
      const start = number * line + i
      const at = (place: number) => input[start + Math.max(0, Math.min(count - 1, place)) * step]
      let sum = 0
      for (let place = -radius; place <= radius; place++) sum += at(place)
      for (let place = 0; place < count; place++) {
        output[start + place * step] = sum * share
        sum += at(place + radius + 1) - at(place - radius)
      }
    }
  return output
}

/** Tone mapping: screen values for light from 0 to 4. Only bright light is compressed. */
const film = Uint8Array.from({ length: 4096 }, (_, i) => {
  const light = i / 1024
  const pressed = light < 0.6 ? light : 0.6 + 0.4 * (1 - Math.exp(-(light - 0.6) / 0.4))
  return Math.round(255 * (pressed <= 0.0031308 ? 12.92 * pressed : 1.055 * pressed ** (1 / 2.4) - 0.055))
})

/** Converts a picture to four bytes a pixel. Noise finer than a shade keeps wide skies free of bands. */
export function develop({ width, height, light }: Exposure): Uint8ClampedArray {
  const bytes = new Uint8ClampedArray(width * height * 4)
  for (let pixel = 0; pixel < width * height; pixel++) {
    const grain = hash(pixel, width) - 0.5
    for (let i = 0; i < 3; i++) {
      const place = light[pixel * 3 + i] * 1024
      const dark = Math.max(0, Math.min(4094, Math.floor(place)))
      bytes[pixel * 4 + i] = film[dark] + (place - dark) * (film[dark + 1] - film[dark]) + grain
    }
    bytes[pixel * 4 + 3] = 255
  }
  return bytes
}
