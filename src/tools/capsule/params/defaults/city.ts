export type CityscapeCity = 'nyc' | 'london' | 'paris' | 'tokyo' | 'edinburgh' | 'amsterdam'

/** Defaults of the city, with its ground, trees and lights. Angles are radians. */
export const cityDefaults = {
  cityscapeCity: 'nyc' as CityscapeCity,
  cityscapeX: -177.2965587565126,
  cityscapeY: -12.396777227765568,
  cityscapeZ: -210.5,
  cityscapeScale: 0.237,
  cityscapeRotation: -4.886370614359169,
  cityscapeRotationX: 0.30000000000000004,
  cityscapeRotationZ: 0,
  cityscapeColor: '#040810',
  cityscapeTipColor: '#7898b8',
  cityscapeGradientPower: 0.3,
  cityscapeVariation: 0,
  cityscapeSpecular: 0.4,
  cityscapeRim: 0.7,
  cityscapeOpacity: 1,
  cityscapeSunX: -0.15,
  cityscapeSunY: 0.05,
  cityscapeSunZ: 0.2,

  cityscapeHue: 0, // shift in turns of the colour wheel
  cityscapeSaturation: 0, // 0 leaves the picture as it is, here and below
  cityscapeBrightness: 0.05,
  cityscapeContrast: 0,

  distanceFadeStrength: 0, // how much distant parts fade into the fog
  distanceFadeNear: 0,
  distanceFadeFar: 500,
  distanceFadePower: 1,
  distanceFadeReverse: false, // fades nearby parts instead

  celShadingEnabled: false,
  celShadingLevels: 3,
  celShadingSmooth: 0.05,
  celShadingSpecularCut: 0.5,

  windowsEnabled: true,
  windowScale: 0.46,
  windowSize: 0.9,
  windowAspect: 1.6, // height divided by width
  windowOpacity: 0.25,
  windowShininess: 3,
  windowReflectivity: 1,
  windowCoverage: 0.45,
  windowWarmth: 0.2, // share of windows with a light in them
  windowWarmColor: '#ffd4a0',
  windowWarmIntensity: 2.25,

  showTerrain: true,
  terrainColor1: '#4a5a58',
  terrainColor2: '#485860',
  terrainColor3: '#4a5a5a',
  terrainPatchStrength: 0.06,
  terrainDetailStrength: 0.04,

  showProceduralTrees: true,
  treeCanopyBase: '#3a5048',
  treeCanopyTip: '#5a7868',
  treeTrunkColor: '#3a3430',
  treeTrunkHighlight: '#5a5048',
  treeWindSpeed: 0.5,

  // A single tree in the foreground
  treeX: 8.03686604142829,
  treeY: -9.82228037076829,
  treeZ: -4.9,
  treeScale: 1,
  treeRotation: 1.20840734641021,

  streetlightCount: 3,
  streetlightY: -1.4,
  streetlightZ: -3,
}
