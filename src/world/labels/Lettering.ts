import { DataArrayTexture, LinearFilter, RedFormat } from 'three'

/** A text as white letters on a strip of its own. */
export interface Letters {
  readonly strip: number
  /** Pixels of the strip. */
  readonly width: number
  /** The size of its letters, in pixels: long names are written smaller. */
  readonly fontSize: number
}

export interface Type {
  readonly weight: number
  /** Between letters, in parts of their size. */
  readonly spacing: number
}

const STRIP = { width: 768, height: 64 }
/** Strips of one layer, of which graphics cards hold at least 256. */
const STACK = 8
const FONT_SIZE = 44
const FAMILY = 'Overpass, DunmerrowCJK, MapNames, "Arial Black", Arial, sans-serif'

/** For the shaders that read the strips. */
export const STRIP_DEFINES = {
  STRIP_WIDTH: STRIP.width.toFixed(1),
  STRIP_HEIGHT: STRIP.height.toFixed(1),
  STACK: STACK.toFixed(1),
}

/** All names that stand in the city, in one picture of many layers: so they are drawn together. 1 byte a pixel. */
export class Lettering {
  readonly uniform: { value: DataArrayTexture }
  #pen?: CanvasRenderingContext2D
  readonly #free: number[] = []

  /** `size` is the number of names that it has room for at first. */
  constructor(size: number) {
    this.uniform = { value: createLayers(Math.ceil(size / STACK)) }
    this.#addFree(0)
  }

  write(text: string, { weight, spacing }: Type): Letters {
    this.#pen ??= createPen()
    const pen = this.#pen
    const widthAt = (size: number) => {
      pen.font = `${weight} ${size}px ${FAMILY}`
      pen.letterSpacing = `${spacing * size}px`
      return pen.measureText(text).width
    }
    const fullWidth = widthAt(FONT_SIZE)
    const fontSize = FONT_SIZE * Math.min(1, (STRIP.width - 8) / fullWidth)
    const width = fontSize < FONT_SIZE ? widthAt(fontSize) : fullWidth
    pen.clearRect(0, 0, STRIP.width, STRIP.height)
    pen.fillText(text, (STRIP.width + spacing * fontSize) / 2, STRIP.height / 2) // the last letter has its space too
    if (!this.#free.length) this.#grow()
    const strip = this.#free.pop() as number
    const margin = Math.max(0, Math.floor((STRIP.width - width) / 2) - FONT_SIZE) // letters may lean out of their width
    this.#keep(strip, pen.getImageData(margin, 0, STRIP.width - 2 * margin, STRIP.height), margin)
    return { strip, width, fontSize }
  }

  /** Its strip is another name's next. */
  erase({ strip }: Letters): void {
    this.#free.push(strip)
  }

  dispose(): void {
    this.uniform.value.dispose()
  }

  #keep(strip: number, { data, width, height }: ImageData, margin: number): void {
    const { value: texture } = this.uniform
    const layers = texture.image.data as Uint8Array
    const start = strip * STRIP.width * STRIP.height
    layers.fill(0, start, start + STRIP.width * STRIP.height)
    for (let y = 0, i = 3; y < height; y++) {
      const row = start + y * STRIP.width + margin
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
