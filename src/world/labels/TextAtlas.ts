import { DataArrayTexture, LinearFilter, RedFormat } from 'three'

/** A text that was drawn as white letters on a strip of the texture. */
export interface Letters {
  readonly strip: number
  /** Width of the text in pixels of the strip. */
  readonly width: number
  /** Size of the letters in pixels. Long texts have smaller letters. */
  readonly fontSize: number
}

export interface Type {
  readonly weight: number
  /** Space between letters as a share of their size. */
  readonly spacing: number
}

const STRIP = { width: 768, height: 64 }
/** Number of strips in one layer of the texture. Graphics cards support at least 256 layers. */
const STACK = 8
const FONT_SIZE = 44
/** How far letters may exceed the measured width of their text on either side, in pixels. */
const OVERHANG = 16
const FAMILY = 'Overpass, DunmerrowCJK, MapNames, "Arial Black", Arial, sans-serif'

/** Defines for the shaders that read the strips. */
export const STRIP_DEFINES = {
  STRIP_WIDTH: STRIP.width.toFixed(1),
  STRIP_HEIGHT: STRIP.height.toFixed(1),
  STACK: STACK.toFixed(1),
}

/** An array texture with the texts of all labels, so that labels can share draw calls. It has one byte per pixel. */
export class TextAtlas {
  readonly uniform: { value: DataArrayTexture }
  #pen?: CanvasRenderingContext2D
  readonly #free: number[] = []

  /** `size`: number of texts for which there is room at first. The texture grows when more are needed. */
  constructor(size: number) {
    this.uniform = { value: createLayers(Math.ceil(size / STACK)) }
    this.#addFree(0)
  }

  write(text: string, { weight, spacing }: Type): Letters {
    this.#pen ??= createPen()
    const pen = this.#pen
    const measureAt = (size: number) => {
      pen.font = `${weight} ${size}px ${FAMILY}`
      pen.letterSpacing = `${spacing * size}px`
      return pen.measureText(text)
    }
    const full = measureAt(FONT_SIZE)
    const fontSize = FONT_SIZE * Math.min(1, (STRIP.width - 8) / full.width)
    const { width, actualBoundingBoxAscent, actualBoundingBoxDescent } =
      fontSize < FONT_SIZE ? measureAt(fontSize) : full
    pen.clearRect(0, 0, STRIP.width, STRIP.height)
    pen.fillText(text, (STRIP.width + spacing * fontSize) / 2, STRIP.height / 2) // space follows the last letter too
    if (!this.#free.length) this.#grow()
    const strip = this.#free.pop() as number
    // Only the part with letters is read. A whole strip takes 200 kB, and many of them cause long garbage collections.
    const left = Math.max(0, Math.floor((STRIP.width - width) / 2 - OVERHANG))
    const top = Math.max(0, Math.floor(STRIP.height / 2 - actualBoundingBoxAscent) - 1)
    const bottom = Math.min(STRIP.height, Math.ceil(STRIP.height / 2 + actualBoundingBoxDescent) + 1)
    this.#keep(strip, pen.getImageData(left, top, STRIP.width - 2 * left, bottom - top), left, top)
    return { strip, width, fontSize }
  }

  /** Releases the strip of a text, so that another text can use it. */
  erase({ strip }: Letters): void {
    this.#free.push(strip)
  }

  /**
   * Uploads all texts before the next picture, not only new ones. Call it after the graphics context was lost: three.js
   * uploads only the layers that are marked, even to an empty texture.
   */
  uploadAll(): void {
    const { value: texture } = this.uniform
    for (let layer = 0; layer < texture.image.depth; layer++) texture.addLayerUpdate(layer)
    texture.needsUpdate = true
  }

  dispose(): void {
    this.uniform.value.dispose()
  }

  #keep(strip: number, { data, width, height }: ImageData, left: number, top: number): void {
    const { value: texture } = this.uniform
    const layers = texture.image.data as Uint8Array
    const start = strip * STRIP.width * STRIP.height
    layers.fill(0, start, start + STRIP.width * STRIP.height)
    for (let y = 0, i = 3; y < height; y++) {
      const row = start + (top + y) * STRIP.width + left
      for (let x = 0; x < width; x++, i += 4) layers[row + x] = data[i]
    }
    texture.addLayerUpdate(Math.floor(strip / STACK))
    texture.needsUpdate = true
  }

  #grow(): void {
    const { value: full } = this.uniform
    const { depth, data } = full.image
    this.uniform.value = createLayers(depth + 8)
    ;(this.uniform.value.image.data as Uint8Array).set(data as Uint8Array)
    this.uploadAll()
    full.dispose()
    this.#addFree(depth)
  }

  #addFree(firstLayer: number): void {
    const end = STACK * this.uniform.value.image.depth
    for (let strip = end - 1; strip >= STACK * firstLayer; strip--) this.#free.push(strip)
  }
}

function createLayers(depth: number): DataArrayTexture {
  const [width, height] = [STRIP.width, STACK * STRIP.height]
  const texture = new DataArrayTexture(new Uint8Array(width * height * depth), width, height, depth)
  texture.format = RedFormat
  texture.minFilter = texture.magFilter = LinearFilter
  texture.needsUpdate = true
  return texture
}

function createPen(): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), STRIP)
  const pen = canvas.getContext('2d', { willReadFrequently: true })
  if (!pen) throw new Error('There is no memory for the names of the city.')
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  return pen
}
