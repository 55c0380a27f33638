import type { CapsuleStage } from '../CapsuleStage'
import { type Size, shrinkTo } from '../picture/shrinkTo'
import { resize } from '../picture/sizes'

/** Longest side at which `capture` gives up and tries no smaller picture, pixels. */
const LEAST = 512

export interface Capture {
  readonly png: Blob
  /** Size of the picture. It is smaller than requested when the graphics card can't hold as much. */
  readonly size: Size
}

/** Draws a picture in the size of a file and returns it as a PNG. The preview on the page stays as it is. */
export async function capture(stage: CapsuleStage, wanted: Size, draw: () => void): Promise<Capture> {
  let size = shrinkTo(wanted, stage.renderer.capabilities.maxTextureSize)
  for (;;) {
    const encoding = drawAt(stage, size, draw)
    if (encoding) return { png: await encoding, size }
    const longest = Math.max(size.width, size.height)
    if (longest <= LEAST) throw new Error('The graphics card has no memory left.')
    size = shrinkTo(size, longest / 2)
  }
}

/**
 * Draws and encodes a picture. Null when it is too large for the graphics card. The canvas has its own size again
 * before the encoding has ended.
 */
function drawAt(stage: CapsuleStage, size: Size, draw: () => void): Promise<Blob> | null {
  const { renderer } = stage
  const gl = renderer.getContext()
  while (gl.getError()); // discards older errors
  try {
    resize(stage, size)
    draw()
    const isWhole = gl.drawingBufferWidth === size.width && gl.drawingBufferHeight === size.height
    if (gl.isContextLost()) throw new Error('The graphics card has given up. Try it again in a moment.')
    return isWhole && gl.getError() !== gl.OUT_OF_MEMORY ? encode(renderer.domElement) : null
  } finally {
    stage.onResize()
  }
}

/** Encodes the current picture of a canvas as a PNG, even if the canvas changes right afterwards. */
export const encode = (canvas: HTMLCanvasElement): Promise<Blob> =>
  new Promise((resolve, reject) =>
    canvas.toBlob((png) => (png ? resolve(png) : reject(new Error('The browser could not write the picture.')))),
  )
