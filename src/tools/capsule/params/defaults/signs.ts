export type SignStyle = 'streetSign' | 'chunky3DText' | 'chunky3DOnStreetSign'
export type FontStyle = 'normal' | 'italic'

/** Defaults of the two title signs and their poles. Angles are radians. */
export const signDefaults = {
  sign1Text: 'Zoduzu',
  sign1X: -10,
  sign1Y: -10,
  sign1Z: -10,
  sign1RotX: -Math.PI,
  sign1RotY: 0.15840734641020668,
  sign1RotZ: -0.00159265358979299,
  sign1Scale: 0.1,
  sign1Arrow: false, // whether the board is an arrow
  sign1ArrowLeft: false, // whether the arrow points to the left
  sign1TextPadding: null as number | null, // null: the value of both signs, here and below
  sign1FontSize: null as number | null,
  sign1FontWeight: null as number | null,
  sign1FontStyle: null as FontStyle | null,
  sign1LetterSpacing: null as number | null, // null means 0
  sign1TextOffsetY: null as number | null,
  sign1FontFamily: null as string | null,

  sign2Text: 'Dunmerrow',
  sign2X: -10,
  sign2Y: -10,
  sign2Z: -10,
  sign2RotX: -0.011592653589793,
  sign2RotY: 0.15840734641020668,
  sign2RotZ: -0.00159265358979299,
  sign2Scale: 0.64,
  sign2Arrow: true,
  sign2ArrowLeft: false,
  sign2TextPadding: null as number | null,
  sign2FontSize: null as number | null,
  sign2FontWeight: null as number | null,
  sign2FontStyle: null as FontStyle | null,
  sign2LetterSpacing: null as number | null,
  sign2TextOffsetY: null as number | null,
  sign2FontFamily: null as string | null,

  // Both boards
  signScale: 0.1, // multiplies the scale of each sign
  signStyle: 'streetSign' as SignStyle,
  borderColor: '#1a1a1a',
  faceColor: '#ffffff',
  textColor: '#000000',
  signBorderRoughness: 0.55,
  signBorderMetalness: 0.2,
  signBorderEmissive: '#000000',
  signFaceRoughness: 0.8,
  signFaceMetalness: 0.05,
  signFaceEmissive: '#000000',
  signFaceEmissiveIntensity: 1,
  signFaceEmissiveMapEnabled: false,
  fontSize: 36,
  fontWeight: 900,
  fontStyle: 'normal' as FontStyle,
  fontFamily: 'Overpass, "Nimbus Sans L", Arial, sans-serif',
  textPadding: 164, // pixels, like all text sizes; 512 make a unit
  signTextOffsetY: 14, // downwards
  signHeight: 1.04,
  signDepth: 0.325,
  chunkyTextDepth: 0.325,
  borderWidth: 0.01,
  cornerRadius: 0,
  signGradientEnabled: false,
  signGradientColor: '#384858',
  signGradientAngle: 135, // degrees
  signGradientStrength: 0.2,
  signInnerBorderOpacity: 0, // 0: invisible, here and below
  signInnerBorderMarginColor: '#a1a1a1',
  signInnerBorderMarginOpacity: 0.4,
  signDropShadowEnabled: false,
  signDropShadowOpacity: 0.1,
  signDropShadowOffsetX: 0.035, // share of the board's height
  signDropShadowOffsetY: 0.045, // downwards
  signDropShadowScale: 1.01,
  signWeatheringGrain: 0.2,
  signWeatheringVignette: 0.06,
  signScratches: 0.15,
  signScratchCount: 40, // 0 also draws 40 scratches
  signRivets: false,
  signAdvancedMaterialEnabled: false, // uses roughness, metalness and emissive above

  showPole: false,
  poleX: -5.675616421899379,
  poleY: -4.138728043407648, // lower end of the pole
  poleZ: 1.09,
  poleRotY: 0,
  poleRotZ: 0,
  poleHeight: 8.2,
  poleRadius: 0.13,
  poleColor: '#2a2a2a',
  poleRealistic: true,
  showBrackets: true,
  bracketRadius: 0.155,
  bracketExtension: 0.3,

  showPole2: false,
  pole2X: -5,
  pole2Y: -4, // lower end of the pole
  pole2Z: 1,
  pole2RotY: 0,
  pole2RotZ: 0,
  pole2Height: 8.2,
  pole2Radius: 0.13,
}
