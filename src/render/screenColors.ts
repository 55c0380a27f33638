import { ColorManagement, SRGBColorSpace, type WebGLRenderer } from 'three'

/**
 * Makes a renderer work in the screen's colour space (sRGB). Call it for every renderer that draws the city: the city's
 * shaders write screen colours, and the colours of fog and sky are stored as such. Materials of three.js then give
 * screen colours too, even when they are drawn into a render target. Other renderers aren't affected.
 * Custom shaders write the colour that the screen shall show. Don't set colours in `onBeforeRender`: three.js would
 * convert them wrongly there.
 */
export function drawInScreenColors(renderer: WebGLRenderer): void {
  renderer.render = inScreenColors(renderer.render.bind(renderer))
  renderer.compile = inScreenColors(renderer.compile.bind(renderer))
}

const inScreenColors =
  <Args extends unknown[], Result>(draw: (...args: Args) => Result) =>
  (...args: Args): Result => {
    const { workingColorSpace } = ColorManagement
    ColorManagement.workingColorSpace = SRGBColorSpace
    try {
      return draw(...args)
    } finally {
      ColorManagement.workingColorSpace = workingColorSpace
    }
  }
