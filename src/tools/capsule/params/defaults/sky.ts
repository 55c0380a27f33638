/** Defaults of the painted sky, the fog and the clouds. */
export const skyDefaults = {
  skyTopColor: '#8aaac8',
  skyMidColor: '#d8e8f0',
  skyBottomColor: '#000000',

  showSkySwirls: true,
  swirlOpacity: 0.69,
  swirlScale: 1.4,
  swirlAngle: -12, // degrees
  swirlCenterX: 0.52, // share of the picture's width
  swirlCenterY: 0.13, // share of the picture's height, from the top
  swirlCount: 3,
  swirlGap: 10, // pixels at a `swirlScale` of 1
  swirlWidth: 10, // pixels at a `swirlScale` of 1
  swirlThickVar: 0.7, // 0: ribbons are equally wide everywhere
  swirlColor1: '#b0d0e8',
  swirlColor2: '#f0f4f8',
  swirlColor3: '#c0e0f0',
  swirlSeed: 96,

  showSun: true,
  sunX: 0.66, // share of the picture's width
  sunY: 0.17, // share of the picture's height, from the top
  sunSize: 163, // thousandths of the picture's height
  sunGlowSize: 168, // thousandths of the picture's height
  sunColor: '#f8fcff',

  showStars: true,
  starCount: 182,
  starSize: 2.1, // thousandths of the picture's height
  starGlow: 20, // thousandths of the picture's height
  starOpacity: 0.8,
  starColor: '#e0e8f8',
  starConcentration: 0, // 0: spread evenly; more: towards the roofs
  starSeed: 42,

  showBokeh: false,
  bokehCount: 21,
  bokehMinSize: 8, // thousandths of the picture's height
  bokehMaxSize: 45, // thousandths of the picture's height
  bokehOpacity: 0.12,
  bokehColor1: '#ffffff',
  bokehColor2: '#b8d0e8',
  bokehColor3: '#98b8d0',
  bokehSeed: 77,

  showFog: true,
  fogColor: '#6888a8',
  fogNear: 1,
  fogFar: 600,
  fogStrength: 1, // larger values bring the fog closer
  groundFogStrength: 0.11,
  groundFogHeight: 58, // height over which the ground fog fades, in units of the city
  groundFogLevel: 19, // height up to which the ground fog has its full strength

  cloudOpacity: 0.1,
  cloudX: 12.5,
  cloudY: 24,
  cloudZ: -45,
  cloudZOffset: 0,
}
