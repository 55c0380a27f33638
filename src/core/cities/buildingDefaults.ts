import { rgb, xyz } from './values'

/**
 * Optional parameters of the building material, with the values for cities that don't set them. The material gets its
 * list of parameters from here too. No code reads those marked "unread".
 */
export const BUILDING_DEFAULTS = {
  // Windows. Fades are camera distances in metres.
  windowsEnabled: true,
  windowScale: 1,
  windowSize: 1,
  windowAspect: 1.6,
  windowCoverage: 1,
  windowBrightness: 1.3,
  windowGlowStrength: 1,
  windowGlowSoftness: 0.25, // unread
  windowFadeStart: 400,
  windowFadeEnd: 1200,
  windowOpacity: 0.45,
  windowShininess: 0.9,
  windowReflectivity: 0.4,
  windowWarmth: 0.2,
  windowWarmColor: rgb(1, 0.83, 0.63),
  windowWarmIntensity: 2.25,
  windowNeonColor: rgb(0.2, 0.8, 1),
  windowNeonShare: 0, // share of the buildings whose windows have `windowNeonColor`
  windowLightBaseMin: 0.35, // unread
  windowLightBaseMax: 0.65, // unread
  windowLightWave: 0.15, // unread
  windowDimMultiplier: 0.15, // unread
  windowTypeWarmMax: 0.4, // unread
  windowTypeCoolMax: 0.8, // unread
  windowFrameWidth: 0.03, // unread
  windowFrameBrightness: 0.6, // unread
  windowMaskX: 0.4, // unread
  windowMaskY: 0.45, // unread
  windowLightHashScale: 5.1, // unread
  windowLightWaveFreq: 0.1, // unread
  windowLightWavePhase: 10, // unread
  windowVarianceMin: 0.85, // unread
  windowVarianceMax: 1.3, // unread

  // Facade materials: multiplied into the base colour. `glassMix` blends towards `glassColor`.
  stoneTint: rgb(0.99, 0.98, 0.96),
  brickTint: rgb(1.05, 0.94, 0.9),
  glassColor: rgb(0.5, 0.62, 0.75),
  glassMix: 0.45,
  concreteTint: rgb(0.95, 0.96, 0.99),
  woodTint: rgb(1.04, 0.96, 0.9),
  plasterTint: rgb(1.01, 1, 0.98),
  metalTint: rgb(0.9, 0.93, 1),

  // Facade textures: scales, and the range of brightness that each layer of noise may take.
  baseUvScale: 0.02,
  aoUvScale: 3,
  noiseUvScale: 8,
  brickUvScale: 22,
  mortarX: 0.92,
  mortarY: 0.9,
  plasterNoiseScale: 2.5,
  plasterNoiseMin: 0.94,
  plasterNoiseMax: 1.06,
  baseNoiseScale: 1.1,
  baseNoiseMin: 0.985,
  baseNoiseMax: 1.015,
  brickNoiseScale: 18,
  brickNoiseMin: 0.96,
  brickNoiseMax: 1.04,
  plasterBlotchScale: 0.8,
  plasterBlotchMin: 0.975,
  plasterBlotchMax: 1.025,
  concreteBandFreq: 0.08,
  concreteBandMin: 0.98,
  concreteBandMax: 1.015,
  woodGrainFreq: 16,
  woodGrainPhase: 6,
  woodGrainMin: 0.975,
  woodGrainMax: 1.025,
  edgeWearScale: 0.015,
  edgeWearHashScale: 0.3,
  edgeWearMin: 0.2,
  edgeWearMax: 0.8,
  edgeWearMix: 1.03,
  edgeWearStrength: 0.15,
  bandFreq: 0.08,
  bandMin: 0.92,
  bandMax: 1.05,
  wallShadeStrength: 0.12,
  stoneCourseStrength: 0.07,

  // Shading over a building's height. `heightGradientBrightMin` and `…Max` are bottom and top, not an ordered pair.
  heightColorMix: 0.6,
  gradientPower: 1,
  heightBrightnessMin: 0.5,
  heightBrightnessMax: 1.17,
  heightFadeMin: 0.1,
  heightFadeMax: 40,
  facadeHeightMin: 0.95,
  facadeHeightMax: 1.08,
  heightGradientBrightMin: 1.1,
  heightGradientBrightMax: 0.8,
  noiseMixMin: 0.9,
  noiseMixMax: 1.1,
  aoMixMin: 0.7,
  aoMixMax: 1.01,
  floorShadeMin: 0.8, // unread
  floorShadeMax: 1.06, // unread
  floorShadeFreq: 0.12, // unread
  floorShadeHashScale: 4, // unread

  // Light along the edges.
  rimColorDark: rgb(0.15, 0.18, 0.2),
  rimColorLight: rgb(0.3, 0.33, 0.35),
  rimStrength: 0.3,
  rimPower: 3,
  specularStrength: 0,
  specularPower: 16,
  lightDirX: 0.4,
  lightDirY: 0.8,
  lightDirZ: 0.3,

  // Roofs. A building tone from 0 to 1 picks the material in the `roofDist` bands; concrete covers the gaps.
  roofTilesColor: rgb(0.46, 0.4, 0.4),
  roofMetalColor: rgb(0.46, 0.54, 0.64),
  roofConcreteColor: rgb(0.5, 0.49, 0.5),
  roofGlassColor: rgb(0.42, 0.56, 0.72),
  roofThatchColor: rgb(0.52, 0.44, 0.34),
  roofGrassColor: rgb(0.3, 0.42, 0.28),
  roofTarColor: rgb(0.2, 0.2, 0.24),
  roofMix: 1,
  roofDetailScale: 10,
  roofTileScale: 0.35,
  roofMetalScale: 0.4,
  roofConcreteScale: 0.12,
  roofGrooveStrength: 0.1,
  roofFurnitureScale: 0.13,
  roofTileAspect: 1,
  roofTileStagger: 0.25,
  roofTileOverlapAmt: 0.28,
  roofTileVarAmt: 0.12,
  roofMetalDir: 0,
  roofMetalSeamW: 0.04,
  roofMetalPanelVar: 0,
  roofConcreteAspect: 1,
  roofConcreteWeather: 0.06, // unread
  roofTarPatchFreq: 0.09,
  roofTarRoughness: 0.12,
  roofDistTilesStart: 0.2,
  roofDistTilesEnd: 0.4,
  roofDistMetalStart: 0.5,
  roofDistMetalEnd: 0.65,
  roofDistTarStart: 0.75,

  // Landmarks.
  landmarkWarmGold: rgb(0.72, 0.58, 0.38),
  landmarkCoolBronze: rgb(0.55, 0.52, 0.45), // unread
  landmarkPatina: rgb(0.42, 0.48, 0.4), // unread
  landmarkSurfaceScale: 3, // unread
  landmarkPatinaScale: 1.5, // unread
  landmarkPatinaOffset: { x: 42, y: 17 }, // unread
  landmarkPatinaMin: 0.4, // unread
  landmarkPatinaMax: 0.7, // unread
  landmarkPatinaHeight: 0.5, // unread
  landmarkPatinaMix: 0.4, // unread
  landmarkPatinaTint: 0.08, // unread
  landmarkSurfaceMin: 0.92, // unread
  landmarkSurfaceMax: 1.08, // unread
  landmarkSpecPower: 32, // unread
  landmarkSpecStrength: 0.4, // unread
  landmarkSpecMix: 0.5, // unread
  landmarkSpecColor: rgb(0.9, 0.85, 0.75), // unread
  landmarkHemiGround: 0.7, // unread
  landmarkHemiSky: 0.9, // unread
  landmarkHeightMin: 0.85, // unread
  landmarkHeightMax: 1.1, // unread
  landmarkLightDir: xyz(0.4, 0.8, 0.3), // unread

  // Grading of the whole city.
  colorHueShift: 0,
  colorSaturation: 0,
  colorBrightness: 0,
  colorContrast: 0,
  buildingOpacity: 1,
}

export type BuildingParameters = typeof BUILDING_DEFAULTS
