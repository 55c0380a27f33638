import {
  Float32BufferAttribute,
  FogExp2,
  MathUtils,
  Mesh,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from 'three'
import { ShaderManager } from '@/render/city/ShaderManager'
import { PostProcessingManager } from '@/render/post/PostProcessingManager'
import { drawInScreenColors } from '@/render/screenColors'
import { createSurfaceTextures } from '@/world/tiles/surfaceTextures'

/** Size of the picture, in pixels. */
const WIDTH = 240
const HEIGHT = 160
/** Largest difference at which two shades, from 0 to 255, count as equal. */
const TOLERANCE = 8
/** Look of the house as the material reads it: plaster and a metal roof, the seed 0.3 and nine storeys. */
const LOOK = [6.3, 2.45]
const ROOF = 240 // height of the roof, m

/**
 * Shows the front and the roof of a tower in Paris. It stands 15 km from the origin of the world, where a 32-bit float
 * has steps of a millimetre.
 */
export function showHouse() {
  const renderer = new WebGLRenderer()
  drawInScreenColors(renderer)
  renderer.setSize(WIDTH, HEIGHT)
  const scene = new Scene()
  scene.fog = new FogExp2('white', 0.0001)
  scene.position.set(12_000, 0, 9_000)
  const camera = new PerspectiveCamera(40, WIDTH / HEIGHT, 1, 2500)
  const { aoTexture, gradientTexture, noiseTexture } = createSurfaceTextures('paris')
  const shaders = new ShaderManager(scene, aoTexture, gradientTexture, noiseTexture)
  const material = shaders.getSharedShader('building', 'paris', false)
  const roof = new Mesh(mappedPlane(60, 60, 10, 10), material)
  roof.position.y = ROOF
  roof.rotation.x = -Math.PI / 2
  scene.add(camera, new Mesh(mappedPlane(60, ROOF, 3, 3.3), material), roof)

  const effects = new PostProcessingManager(renderer, scene, camera)
  effects.setSSAOEnabled(false)

  const draw = () => {
    effects.render()
    const gl = renderer.getContext()
    const pixels = new Uint8Array(4 * WIDTH * HEIGHT)
    gl.readPixels(0, 0, WIDTH, HEIGHT, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
    return pixels
  }

  return {
    renderer,
    effects,
    /** Brightness of a front with many windows: the sum of all shades. */
    light(): number {
      camera.position.set(0, 200, 80)
      camera.rotation.set(0, 0, 0)
      camera.fov = 20
      camera.updateProjectionMatrix()
      return draw().reduce((sum, shade) => sum + shade, 0)
    },
    /**
     * Moves the camera by half a pixel, to the right and up in turn. A pixel flickers when its new shade is not between
     * the old shades of this pixel and its neighbour. Returns the share of pixels that do. `distance` is how far away
     * the camera is, `pixel` how much of the house a pixel shows, both in metres.
     */
    flicker(place: 'wall' | 'roof', distance: number, pixel: number): number {
      camera.fov = 2 * MathUtils.RAD2DEG * Math.atan((pixel * HEIGHT) / 2 / distance)
      camera.updateProjectionMatrix()
      if (place === 'wall')
        camera.position.set(1.4, 220.1, distance) // at the upper edge of a window
      else camera.position.set(0, ROOF + distance, -30)
      camera.rotation.x = place === 'wall' ? 0 : -Math.PI / 2
      let flickering = 0
      let before = draw()
      for (let move = 0; move < 8; move++) {
        const isUp = move % 2 === 1
        if (isUp) camera.translateY(pixel / 2)
        else camera.translateX(pixel / 2)
        const after = draw()
        flickering += countFlickering(before, after, isUp ? 4 * WIDTH : 4)
        before = after
      }
      return flickering / (8 * WIDTH * HEIGHT)
    },
  }
}

/**
 * Makes an upright wall that stands on the ground. One unit of its texture coordinates covers `across` metres of its
 * width and `up` metres of its height.
 */
function mappedPlane(width: number, height: number, across: number, up: number): PlaneGeometry {
  const plane = new PlaneGeometry(width, height).translate(0, height / 2, 0)
  const { uv } = plane.attributes
  for (let i = 0; i < uv.count; i++) uv.setXY(i, (uv.getX(i) * width) / across, (uv.getY(i) * height) / up)
  plane.setAttribute('uv1', new Float32BufferAttribute([...LOOK, ...LOOK, ...LOOK, ...LOOK], 2))
  return plane
}

/**
 * Counts the pixels that flicker when the camera moves by half a pixel. `next` is the distance in the array from a
 * pixel to the neighbour towards which the camera moves.
 */
function countFlickering(before: Uint8Array, after: Uint8Array, next: number): number {
  let count = 0
  for (let i = 0; i < after.length - next; i += 4) {
    if (next === 4 && (i / 4 + 1) % WIDTH === 0) continue // its neighbour is in the next row
    const isBetween = (at: number) => {
      const [a, b] = [before[at], before[at + next]]
      return after[at] >= Math.min(a, b) - TOLERANCE && after[at] <= Math.max(a, b) + TOLERANCE
    }
    if (!(isBetween(i) && isBetween(i + 1) && isBetween(i + 2))) count++
  }
  return count
}
