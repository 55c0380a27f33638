import {
  AmbientLight,
  Color,
  DirectionalLight,
  FogExp2,
  HemisphereLight,
  type Light,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import { PLAYER_LAYER } from '@/core/renderLayers'
import { screenPixelRatio } from '@/render/canvas'
import { drawInScreenColors } from '@/render/screenColors'

/** Creates the scene. Materials of three.js work in it as they are; custom shaders write the colours of the screen. */
export function createScene(): Scene {
  const { BACKGROUND_COLOR } = GameConstants.SCENE
  const { INITIAL_COLOR, INITIAL_DENSITY } = GameConstants.FOG
  const scene = new Scene()
  scene.background = new Color(BACKGROUND_COLOR)
  scene.fog = new FogExp2(new Color(INITIAL_COLOR.r, INITIAL_COLOR.g, INITIAL_COLOR.b), INITIAL_DENSITY)
  return scene.add(...createLights())
}

/** Creates the lights for the modelled birds. The city's materials compute their own lighting. */
export function createLights(): Light[] {
  const { AMBIENT_LIGHT, HEMISPHERE_LIGHT, SUN_LIGHT } = GameConstants.SCENE
  const ambient = new AmbientLight(AMBIENT_LIGHT.color, AMBIENT_LIGHT.intensity)
  const sky = new HemisphereLight(HEMISPHERE_LIGHT.skyColor, HEMISPHERE_LIGHT.groundColor, HEMISPHERE_LIGHT.intensity)
  const sun = new DirectionalLight(SUN_LIGHT.color, SUN_LIGHT.intensity)
  sun.position.copy(cityManager.getPostProcessingConfig().sunDirection)
  const lights = [ambient, sky, sun]
  for (const light of lights) light.layers.enable(PLAYER_LAYER)
  return lights
}

export function createCamera(): PerspectiveCamera {
  const { FOV, NEAR, FAR, INITIAL_POSITION } = GameConstants.CAMERA
  const camera = new PerspectiveCamera(FOV, innerWidth / innerHeight, NEAR, FAR)
  camera.position.copy(INITIAL_POSITION)
  return camera
}

/** Creates the renderer of the game. Throws where there is no WebGL. */
export function createRenderer(): WebGLRenderer {
  const renderer = new WebGLRenderer({ powerPreference: 'high-performance' })
  drawInScreenColors(renderer)
  fitRenderer(renderer)
  return renderer
}

/** Fits the renderer to the window, as sharp as the player's settings allow. */
export function fitRenderer(renderer: WebGLRenderer): void {
  renderer.setPixelRatio(screenPixelRatio())
  renderer.setSize(innerWidth, innerHeight, false)
}
