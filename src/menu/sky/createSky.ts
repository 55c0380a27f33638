import { CanvasTexture, Color, Mesh, PlaneGeometry, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import vertexShader from '@/render/fullScreen.vert.glsl?raw'
import { MENU_SKY_BOTTOM_COMPLETED, MENU_SKY_BOTTOM_DEFAULT } from '../palettes'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import { SkyDrift } from './SkyDrift'
import { screenColor } from './screenColor'
import fragmentShader from './sky.frag.glsl?raw'
import { drawSkySwirls, drawStars, drawSun } from './skyPainter'

export interface Sky extends Scenery {
  /** Fits the sky to a size in pixels. Sun and stars are painted anew, so that they stay round. */
  fit(width: number, height: number): void
}

/**
 * Makes the sky behind everything: a gradient of three colours, of which the lowest drifts, with sun and stars on it.
 */
export function createSky(params: MenuParams): Sky {
  const disposables = new Belongings()
  const canvas = document.createElement('canvas')
  const drift = new SkyDrift()
  const uniforms = {
    topColor: { value: new Color() },
    midColor: { value: new Color() },
    bottomColor: { value: drift.color },
    painting: { value: null as CanvasTexture | null },
  }
  const material = disposables.keep(
    new ShaderMaterial({
      uniforms,
      vertexShader,
      fragmentShader,
      dithering: true,
      depthTest: false,
      depthWrite: false,
    }),
  )
  const object = new Mesh(disposables.keep(new PlaneGeometry(2, 2)), material)
  object.frustumCulled = false
  object.renderOrder = -100
  disposables.onDispose(() => uniforms.painting.value?.dispose())

  function paint(): void {
    const context = canvas.getContext('2d') as CanvasRenderingContext2D
    const { width, height } = canvas
    context.clearRect(0, 0, width, height)
    if (params.showSkySwirls) drawSkySwirls(context, width, height, params)
    if (params.showStars) drawStars(context, width, height, params)
    if (params.showSun) drawSun(context, width, height, params)
    uniforms.painting.value?.dispose() // a new texture is needed, because the size of one can't change
    uniforms.painting.value = new CanvasTexture(canvas)
    uniforms.painting.value.premultiplyAlpha = true
    uniforms.painting.value.generateMipmaps = false
  }

  function mix(): void {
    screenColor(uniforms.topColor.value, params.skyTopColor)
    screenColor(uniforms.midColor.value, params.skyMidColor)
    drift.begin(params.skyBottomColor, params.isColorMode ? MENU_SKY_BOTTOM_COMPLETED : MENU_SKY_BOTTOM_DEFAULT)
  }
  mix()

  return {
    object,
    fit(width, height) {
      canvas.width = width
      canvas.height = height
      paint()
    },
    update: (_time, dt) => drift.step(dt),
    refresh() {
      mix()
      paint()
    },
    dispose: () => disposables.dispose(),
  }
}
