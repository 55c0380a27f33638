import {
  Color,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three'
import { PostProcessingManager } from '@/render/post/PostProcessingManager'
import { drawInScreenColors } from '@/render/screenColors'
import { WindowManager } from '@/render/WindowManager'

const WORLD = 0
const BIRD = 1

/**
 * Shows a wall, 100 m ahead, in the left half of the picture and grey sky in the right one. A black bird has its own
 * layer.
 */
export function showWall() {
  const renderer = createCanvas()
  const intro = createCanvas()
  const scene = new Scene()
  scene.background = new Color(0.5, 0.5, 0.5)
  const camera = new PerspectiveCamera(40, innerWidth / innerHeight, 1, 2500)
  camera.lookAt(-0.4, -0.7, -0.3) // away from the sun, which would add its glow
  const place = (x: number, size: number, shade: number) => {
    const color = new Color().setRGB(shade, shade, shade, SRGBColorSpace)
    const plane = new Mesh(new PlaneGeometry(size, size), new MeshBasicMaterial({ color }))
    plane.position.set(x, 0, -100)
    camera.add(plane)
    return plane
  }
  place(-200, 400, 0.4)
  place(30, 10, 0).layers.set(BIRD)
  scene.add(camera)

  const effects = new PostProcessingManager(renderer, scene, camera)
  effects.filmGrainIntensity = 0
  new WindowManager(camera, renderer).setPostProcessingManager(effects)
  for (let i = 0; i < 150; i++) effects.render() // the sun's glow fades slowly

  /** Draws a picture, and reads its shades at five places, from 0 to 255. */
  const shades = ({ domElement: canvas }: WebGLRenderer, draw: () => void) => {
    draw()
    const copy = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d') as OffscreenCanvasRenderingContext2D
    copy.drawImage(canvas, 0, 0)
    // x and y are shares of the width and the height, from the bottom left.
    const at = (x: number, y: number) =>
      copy.getImageData(Math.floor(x * canvas.width), Math.floor((1 - y) * canvas.height), 1, 1).data[0] as number
    return {
      wall: at(0.45, 0.5),
      edge: at(0.499, 0.5),
      sky: at(0.55, 0.5),
      corner: at(0.999, 0.001),
      bird: at(0.7, 0.5),
    }
  }
  return {
    effects,
    size: () => [renderer.domElement.width, renderer.domElement.height, camera.aspect],
    picture: () => shades(renderer, () => effects.render()),
    briefing() {
      const world = shades(renderer, () => effects.renderWithLayers(WORLD, BIRD, intro))
      const bird = shades(intro, () => effects.renderWithLayers(WORLD, BIRD, intro))
      return { world, bird, layers: camera.layers.mask, sky: (scene.background as Color).r }
    },
  }
}

function createCanvas(): WebGLRenderer {
  const renderer = new WebGLRenderer()
  drawInScreenColors(renderer)
  renderer.setSize(innerWidth, innerHeight, false)
  return renderer
}
