import { ColorManagement, SRGBColorSpace, type WebGLRenderer } from 'three'

/**
 * For every renderer that draws the city. The city's shaders write the colours of the screen, and those of fog and sky are
 * kept as such. While this renderer draws, three.js works in them too: it leaves fog and sky alone, and its own materials
 * end in the screen's colours, even where the picture goes into a target first. Other renderers notice nothing.
 *
 * So a scene takes any material of three.js as it is; a shader of your own writes what the screen shall show. Colours are
 * not to be set in `onBeforeRender`: three.js would read them wrongly there.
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
