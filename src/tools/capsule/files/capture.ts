import type { CapsuleStage } from '../CapsuleStage'
import { type Size, shrinkTo } from '../picture/shrinkTo'
import { resize } from '../picture/sizes'

/** Nobody wants a smaller picture than that. */
const LEAST = 512

export interface Capture {
  readonly png: Blob
  /** Smaller than wanted where the graphics card can't hold so much. */
  readonly size: Size
}

/** Draws once in the size of a file, and gives just that as a PNG. On the page nothing changes. */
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

/** Null: it was too much. The page has its own size again before the encoding has ended. */
function drawAt(stage: CapsuleStage, size: Size, draw: () => void): Promise<Blob> | null {
  const { renderer } = stage
  const gl = renderer.getContext()
  while (gl.getError()); // those from before are not our concern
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

/** Of what is on the canvas now, even if that changes at once. */
export const encode = (canvas: HTMLCanvasElement): Promise<Blob> =>
  new Promise((resolve, reject) =>
    canvas.toBlob((png) => (png ? resolve(png) : reject(new Error('The browser could not write the picture.')))),
  )
