import type { CapsuleLook } from '../capsuleParams'

/** Only the title signs, on a transparent background. */
export const onlySigns: CapsuleLook = {
  transparentExport: true,
  enablePostprocessing: false,
  skyTopColor: '#000000',
  skyMidColor: '#000000',
  skyBottomColor: '#000000',
  showSkySwirls: false,
  showSun: false,
  showStars: false,
  showFog: false,
  showClouds: false,
  showCityscape: false,
  showTerrain: false,
  showProceduralTrees: false,
  showStreetlights: false,
  showBrackets: false,
  showPigeons: false,
  showForegroundPigeons: false,
  showClosePigeons: false,
  showPerchedPigeons: false,
  showPigeonSilhouette: false,
  showFlyingPigeon: false,
  rimLightEnabled: false,
}
