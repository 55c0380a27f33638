/**
 * Everything that can be tuned about the title scene. Lengths are units of the scene, in which the first post stands on
 * the vertical axis and the camera some 4.3 away from it; angles are radians.
 */
export const MENU_PARAMS = {
  /** Whether the scene has the colours for players who have finished every city. `applyColorMode` changes it. */
  isColorMode: false,

  // Camera, for a window of 16:9, and light
  cameraX: 1.95,
  cameraY: -1.26,
  cameraZ: 3.814,
  cameraFov: 33.44, // degrees
  lookAtX: 1.848,
  lookAtY: -0.136,
  ambientIntensity: 0.6,
  directionalIntensity: 1.2,
  directionalX: 5,
  directionalY: 10,
  directionalZ: 3,

  // Boards and posts
  postMetalness: 0,
  postRoughness: 0.326,
  signBorderMetalness: 0.453,
  signBorderRoughness: 1,
  signFaceMetalness: 0.135,
  signFaceRoughness: 0.593,
  signFaceEmissive: 0.75,
  signHeight: 0.31,
  signDepth: 0.04,
  borderWidth: 0.01,
  cornerRadius: 0.045,
  textColor: '#000000',
  signFaceColor: '#f0ece4',
  textPadding: 94, // pixels of the texture, 512 to a unit
  fontSize: 92, // pixels of the texture
  fontWeight: 900,
  fontFamily: 'Overpass, "Nimbus Sans L", Arial, sans-serif',
  textOffsetY: 14, // pixels of the texture
  signGradientEnabled: false,
  signGradientColor: '#000000',
  signGradientAngle: 223, // degrees
  signGradientStrength: 0.31,
  signInnerBorderOpacity: 0,
  signInnerBorderMarginColor: '#000000',
  signInnerBorderMarginOpacity: 0.06,
  signWeatheringGrain: 0.1,
  signWeatheringVignette: 0.1,
  signScratches: 0.25,
  signScratchCount: 200,
  armOffset: 0,
  poleDistanceOffset: 0.02,
  swaySpeed: 0.4, // radians per second
  swayAmount: 0.009,
  poleRotation: 0,
  poleScale: 0.75,
  postHeight: 4.5,
  poleY: -0.5,
  signStartY: 2,
  signSpacing: 0.45,

  // Sky
  skyTopColor: '#d6d1d1',
  skyMidColor: '#e6e6e6',
  skyBottomColor: '#474c62',

  // Clouds
  cloudOpacity: 0.5,
  cloudZ: -15,
  cloudZOffset: -33.5,
  cloudMinY: 13,
  cloudMaxY: 26,
  cloudDepthTest: true,
  cloudDepthWrite: false,
  cloudRenderOrder: -10,

  // Wires, and the pigeons on them
  wiresX: -6,
  wiresY: 8.1,
  wiresZ: -11,
  wiresSag: 1.1,
  perchedPigeonCount: 14,
  perchedPigeonScale: 0.5,
  perchedPigeonColor: '#000000',
  perchedPigeonOffsetY: 0.68,
  perchedPigeonRotY: Math.PI,
  perchedPigeonTMin: 0.15, // leftmost place of a pigeon on its wire: 0 is the left end, 1 the right one
  perchedPigeonTMax: 0.85,
  perchedPigeonCluster: 0.9, // share of the pigeons that sit close together
  perchedPigeonClusterGap: 0.12,
  perchedPigeonSeed: 42,

  // Angles of the boards on the first post, from the top
  sign0Angle: -0.191592653589793,
  sign1Angle: -0.141592653589793,
  sign2Angle: -0.791592653589793,
  sign3Angle: 2.15840734641021,
  sign4Angle: 1.15840734641021,
  sign5Angle: -1.89159265358979,

  // City
  cityscapeX: 6.5,
  cityscapeY: -5,
  cityscapeZ: -48,
  cityscapeScale: 0.049,
  cityscapeRotation: 1.45840734641021,
  cityscapeOpacity: 1,
  cityscapeColor: '#040810',
  cityscapeTipColor: '#666666',
  cityscapeGradientPower: 0.9,
  cityscapeVariation: 0.6,
  cityscapeSpecular: 0.35,
  cityscapeRim: 0.85,
  cityscapeSunX: 1,
  cityscapeSunY: 0.8,
  cityscapeSunZ: -0.2,

  // Lights that wander in front of the city
  streetlightCount: 3,
  streetlightY: -1.6,
  streetlightZ: -3,
  streetlightMinX: -3,
  streetlightMaxX: 8,
  streetlightSize: 1.8,
  streetlightOpacity: 0.7,
  streetlightColor: '#b37a00',
  streetlightFadeSpeed: 0.5, // part of the way on which a light fades in or out, 0..1
  streetlightMoveSpeed: 0.04, // how often a light goes the whole way, per second

  // Windows of the city. Lengths are metres
  windowsEnabled: true,
  windowScale: 0.22, // windows per metre
  windowSize: 1.5,
  windowAspect: 1.6,
  windowOpacity: 0.15,
  windowShininess: 3,
  windowReflectivity: 0.3,
  windowCoverage: 0.6,
  windowWarmth: 0.45,
  windowWarmColor: '#ffd4a0',
  windowWarmIntensity: 2.25,
  windowMaxHeight: 0.33, // highest window, as a share of the highest tower
  windowTopPadding: 3, // least distance between a window and the top of its building
  windowExcludeMinX: -90,
  windowExcludeMaxX: 1560,
  windowExcludeMinZ: -5000,
  windowExcludeMaxZ: 290,
  windowBloomEnabled: true,
  windowBloomStrength: 1,
  windowBloomRadius: 0,

  // What is painted into the sky. Sizes are thousandths of its height, places shares of it from the top left
  showSkySwirls: false,
  showSun: true,
  sunSize: 83,
  sunGlowSize: 168,
  sunColor: '#fffefa',
  sunX: 0.17,
  sunY: 0.13,
  swirlOpacity: 1,
  swirlScale: 3,
  swirlColor1: '#e8a87c',
  swirlColor2: '#d4789c',
  swirlColor3: '#c9b1d0',
  swirlAngle: -12, // degrees
  swirlCenterX: 0.52,
  swirlCenterY: 0.13,
  swirlCount: 3,
  swirlGap: 10, // pixels, before swirlScale
  swirlWidth: 10, // pixels, before swirlScale
  swirlSeed: 200,
  showStars: false,
  starCount: 182,
  starSize: 2.1,
  starGlow: 20,
  starOpacity: 0.8,
  starColor: '#ffffff',
  starConcentration: 0,
  starSeed: 42,

  // Second post
  secondaryPoleX: 3.9,
  secondaryPoleY: -0.4,
  secondaryPoleZ: -0.8,
  secondaryPoleScale: 0.45,
  secondaryPoleRotation: 2.25840734641021,
  secondaryPostHeight: 3.6,
  secondarySignStartY: 1.9,
  secondarySignSpacing: 0.45,

  // Tree
  treeX: 3.4,
  treeY: -1.75,
  treeZ: -0.4,
  treeScale: 0.148,
  treeRotation: 0.258407346410207,
  treeWindSpeed: 1.2,
  treeWindStrength: 0.08,
  treeBrightness: 0.03,
}

export type MenuParams = typeof MENU_PARAMS

/** Parameters with other values in a window that is taller than wide. They are made for one of 9:19.5. */
export const portraitParams = {
  cameraX: 1.4,
  cameraY: -0.5,
  cameraZ: 7.5,
  cameraFov: 40,
  lookAtX: 1.25,
  lookAtY: -0.05,
  poleScale: 1.05,
  poleY: -0.3,
  secondaryPoleX: 2.7,
  secondaryPoleY: -2.6,
  secondaryPoleZ: -0.5,
  secondaryPoleScale: 0.85,
}
