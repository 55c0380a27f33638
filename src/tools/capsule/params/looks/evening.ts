/*
 * Divides the colour scheme 'Rose Gold' into parts and builds the evening scene from them,
 * together with light, focus and frame. Most of the scheme goes straight into `evening`; five
 * colours are kept out and offered as small looks of their own. A look that spreads those fixes
 * the colours, and one that doesn't leaves them to the chosen scheme.
 */
import type { CapsuleLook } from '../capsuleParams'
import { colorSchemes } from '../colorSchemes'

/**
 * `air` receives whatever isn't named here, so a value added to the scheme lands in `evening` and
 * is fixed in all looks made from it. In `evening` it comes before the scene's own values, which
 * win: `skyMidColor` is '#ff8e61' there, not the scheme's '#f0c8b8'.
 */
const { bokehColor2, bokehColor3, rimLightColor, signGradientColor, frameColor, ...air } = colorSchemes['Rose Gold']

/** The scheme's colours for things that the evening's pictures don't show. */
export const hiddenColors: CapsuleLook = { bokehColor2, bokehColor3, rimLightColor }
/** The scheme's colours for signs. */
export const boardColors: CapsuleLook = { signGradientColor }
/** The scheme's colour for the frame. */
export const plainFrame: CapsuleLook = { frameColor }

/** Strong light from behind the viewer. */
export const eveningLight: CapsuleLook = {
  cameraZ: 6.628,
  cameraFov: 60.175,
  ambientIntensity: 1.89,
  directionalIntensity: 4,
  directionalX: 3.7,
  directionalY: 1.7,
  directionalZ: 20,
  rimLightEnabled: false,
  showClouds: false,
  showFlyingPigeon: false,
}

/** London under a large sun, in a haze of rose and gold. */
export const evening: CapsuleLook = {
  ...eveningLight,
  ...air,
  skyMidColor: '#ff8e61',
  swirlScale: 3,
  swirlCenterY: 0.27,
  swirlCount: 20,
  swirlGap: 5.5,
  swirlWidth: 24.5,
  sunX: 0.73,
  sunY: 0.4,
  sunSize: 411,
  sunGlowSize: 1200,

  fogColor: '#f4c0a4',
  fogNear: 200,
  fogStrength: 0.08,
  groundFogStrength: 0.21,
  groundFogHeight: 31,
  groundFogLevel: 12,

  cityscapeCity: 'london',
  cityscapeX: 63.46154415383174,
  cityscapeY: -17.876615492188165,
  cityscapeScale: 0.1481752953440962,
  cityscapeRotation: -10.286370614359168,
  cityscapeRotationX: -0.039999999999999945,
  cityscapeColor: '#441d1d',
  cityscapeTipColor: '#ffba7a',
  cityscapeGradientPower: 0.7,
  cityscapeVariation: 0.25,
  cityscapeRim: 0.85,
  cityscapeSaturation: 0.75,
  cityscapeContrast: 0.4,
  distanceFadeStrength: 0.75,
  distanceFadeFar: 120,
  distanceFadePower: 0.8,
  windowScale: 0.28,
  windowSize: 1.3,

  sceneEdgesPigeonsOnly: true,
  bloomStrength: 0.15,
  bloomRadius: 1.38,
  bloomThreshold: 0.74,
  windowBloomRadius: 0.2,
  vignetteEnabled: true,
}

/**
 * Kept apart from `evening` because not every evening picture has it: the title pictures and
 * `libraryHero` add it, the icons don't.
 */
export const farFocus: CapsuleLook = { dofEnabled: true, dofFocusDistance: 50, dofAperture: 0.0001, dofMaxBlur: 20 }

/**
 * Its colour differs from the scheme's `frameColor` in `plainFrame`. Whichever of the two looks is
 * spread last decides the colour, but only this one also switches the frame on.
 */
export const thinFrame: CapsuleLook = {
  frameEnabled: true,
  frameBorderWidth: 0.005,
  frameCornerRadius: 0,
  frameColor: '#dfa095',
}
