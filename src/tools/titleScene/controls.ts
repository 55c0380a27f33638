/*
 * Describes the controls of a settings panel purely as data, with no behaviour of its own. A
 * folder groups controls, and a control refers to its parameter by key, so the current value is
 * not stored here. The table's order is the order in which a reader of it meets folders and
 * controls. Because the keys are typed, renaming or removing a parameter in MenuParams makes the
 * compiler report the entries here that still use the old key.
 */
import type { MenuParams } from '@/menu/params'

/**
 * Only keys are checked against MenuParams. Labels are plain strings, and a new parameter without
 * a control causes no error.
 */
type Key = keyof MenuParams
/**
 * A control of the panel: the key of its parameter, which is also its label, or key and label. For a number, minimum,
 * maximum and step may follow.
 */
export type Control = Key | readonly [key: Key, label: string, ...range: number[]]

/**
 * Both flags may be left out, and then read as undefined, which counts as false in a condition.
 * Everything is readonly, so code that uses the table cannot reorder or change it without a type
 * error.
 */
export interface Folder {
  readonly name: string
  /**
   * Set for Cityscape, Streetlights and Tree, and left out everywhere else.
   */
  readonly isOpen?: boolean
  /** Paints the boards again when a control is released. Controls of other folders take effect at once. */
  readonly isForBoards?: boolean
  /**
   * A bare key such as 'lookAtX' serves as its own label. A range can only follow a label, which
   * is why ['cameraX', 'cameraX', -5, 5] writes the key twice. The type accepts any count of
   * numbers, so their order has to be kept by hand: in ['cityscapeScale', 'Scale', 0.001, 0.5,
   * 0.001] the last number is the step, while ['cityscapeOpacity', 'Opacity', 0, 1] sets no step.
   */
  readonly controls: readonly Control[]
}

/**
 * Bounds of the rotation controls: -PI to PI is one full turn in radians. The gradient angle
 * differs and runs from 0 to 360.
 */
const { PI } = Math

/**
 * The type annotation is needed: without it the compiler would infer the entries as loose arrays
 * of strings and numbers, and would not check their keys. Labels are not unique, as 'Scale' and 'Y
 * Position' occur in several folders, so only the key tells which parameter a control changes. A
 * step limits a slider to certain values: fontWeight from 300 to 900 by 100 has seven, and
 * streetlightCount from 1 to 5 by 1 stays whole. A new folder whose parameters shape the boards
 * needs isForBoards, or they are not painted again.
 */
export const FOLDERS: readonly Folder[] = [
  {
    name: 'Cityscape',
    isOpen: true,
    controls: [
      ['cityscapeX', 'X Position'],
      ['cityscapeY', 'Y Position'],
      ['cityscapeZ', 'Z Position'],
      ['cityscapeScale', 'Scale', 0.001, 0.5, 0.001],
      ['cityscapeRotation', 'Rotation', -PI, PI],
      ['cityscapeOpacity', 'Opacity', 0, 1],
      ['cityscapeColor', 'Base Color'],
      ['cityscapeTipColor', 'Tip Color'],
      ['cityscapeGradientPower', 'Gradient Power'],
      ['cityscapeVariation', 'Variation'],
      ['cityscapeSpecular', 'Specular'],
      ['cityscapeRim', 'Rim'],
      ['cityscapeSunX', 'Sun X'],
      ['cityscapeSunY', 'Sun Y'],
      ['cityscapeSunZ', 'Sun Z'],
      ['windowsEnabled', 'Windows'],
      ['windowScale', 'Window Scale'],
      ['windowSize', 'Window Size'],
      ['windowOpacity', 'Window Opacity', 0, 1],
      ['windowCoverage', 'Window Coverage', 0, 1],
      ['windowWarmth', 'Window Warmth', 0, 1],
      ['windowReflectivity', 'Window Reflect', 0, 1],
      ['windowMaxHeight', 'Window Max Height', 0, 1],
      ['windowTopPadding', 'Window Top Pad', 0, 40],
      ['windowExcludeMinX', 'Exclude Min X', -5000, 5000, 10],
      ['windowExcludeMaxX', 'Exclude Max X', -5000, 5000, 10],
      ['windowExcludeMinZ', 'Exclude Min Z', -5000, 5000, 10],
      ['windowExcludeMaxZ', 'Exclude Max Z', -5000, 5000, 10],
      ['windowBloomEnabled', 'Window Bloom'],
      ['windowBloomStrength', 'Bloom Strength', 0, 4],
      ['windowBloomRadius', 'Bloom Radius', 0, 3],
    ],
  },
  {
    name: 'Camera',
    controls: [
      ['cameraX', 'cameraX', -5, 5],
      ['cameraY', 'cameraY', -2, 3],
      ['cameraZ', 'cameraZ', 1, 8],
      ['cameraFov', 'cameraFov', 20, 80],
      'lookAtX',
      'lookAtY',
    ],
  },
  {
    name: 'Lighting',
    controls: ['ambientIntensity', 'directionalIntensity', 'directionalX', 'directionalY', 'directionalZ'],
  },
  {
    name: 'Materials',
    isForBoards: true,
    controls: [
      ['postMetalness', 'Post Metalness', 0, 1],
      ['postRoughness', 'Post Roughness', 0, 1],
      ['signBorderMetalness', 'Border Metalness', 0, 1],
      ['signBorderRoughness', 'Border Roughness', 0, 1],
      ['signFaceMetalness', 'Face Metalness', 0, 1],
      ['signFaceRoughness', 'Face Roughness', 0, 1],
      ['signFaceEmissive', 'Face Brightness', 0, 1],
    ],
  },
  {
    name: 'Sign Geometry',
    isForBoards: true,
    controls: [
      'signHeight',
      ['signDepth', 'Thickness'],
      'borderWidth',
      'cornerRadius',
      ['armOffset', 'Side Offset', -0.2, 0.5],
      ['poleDistanceOffset', 'Pole Distance'],
    ],
  },
  {
    name: 'Sign Text',
    isForBoards: true,
    controls: [
      'textColor',
      ['signFaceColor', 'Face Color'],
      'textPadding',
      ['fontSize', 'fontSize', 36, 120, 1],
      ['fontWeight', 'fontWeight', 300, 900, 100],
      'fontFamily',
      ['textOffsetY', 'Text Y Offset'],
    ],
  },
  {
    name: 'Sign Detail',
    isForBoards: true,
    controls: [
      ['signGradientEnabled', 'Gradient'],
      ['signGradientColor', 'Gradient Color'],
      ['signGradientAngle', 'Gradient Angle', 0, 360],
      ['signGradientStrength', 'Gradient Strength', 0, 1],
      ['signInnerBorderOpacity', 'Inner Border', 0, 1],
      ['signInnerBorderMarginColor', 'Margin Color'],
      ['signInnerBorderMarginOpacity', 'Margin Opacity', 0, 1],
      ['signWeatheringGrain', 'Grain', 0, 1],
      ['signWeatheringVignette', 'Vignette', 0, 1],
      ['signScratches', 'Scratches', 0, 1],
      ['signScratchCount', 'Scratch Count', 10, 400, 10],
    ],
  },
  {
    name: 'Pole Transform',
    isForBoards: true,
    controls: [
      ['postHeight', 'Height'],
      ['signStartY', 'Sign Start Y'],
      ['signSpacing', 'Sign Spacing'],
      ['poleScale', 'Scale'],
      ['poleY', 'Y Position'],
      ['poleRotation', 'Rotation', -PI, PI],
    ],
  },
  { name: 'Animation', controls: ['swaySpeed', 'swayAmount'] },
  {
    name: 'Secondary Signpost',
    isForBoards: true,
    controls: [
      ['secondaryPoleX', 'X'],
      ['secondaryPoleY', 'Y'],
      ['secondaryPoleZ', 'Z'],
      ['secondaryPoleScale', 'Scale'],
      ['secondaryPoleRotation', 'Rotation', -PI, PI],
      ['secondaryPostHeight', 'Post Height'],
      ['secondarySignStartY', 'Sign Start Y'],
      ['secondarySignSpacing', 'Sign Spacing'],
    ],
  },
  {
    name: 'Sky & Clouds',
    controls: [
      ['skyTopColor', 'Sky Top'],
      ['skyMidColor', 'Sky Mid'],
      ['skyBottomColor', 'Sky Bottom'],
      ['cloudOpacity', 'Cloud Opacity', 0, 1],
      ['cloudZ', 'Cloud Depth'],
      ['cloudZOffset', 'Cloud Z Offset'],
      ['cloudMinY', 'Cloud Min Y'],
      ['cloudMaxY', 'Cloud Max Y'],
      ['cloudDepthTest', 'Cloud Depth Test'],
      ['cloudDepthWrite', 'Cloud Depth Write'],
      ['cloudRenderOrder', 'Cloud Render Order', -20, 20, 1],
      ['wiresX', 'Wires X'],
      ['wiresY', 'Wires Y'],
      ['wiresZ', 'Wires Z'],
      ['wiresSag', 'Wires Sag'],
    ],
  },
  {
    name: 'Streetlights',
    isOpen: true,
    controls: [
      ['streetlightCount', 'Count', 1, 5, 1],
      ['streetlightY', 'Y Position'],
      ['streetlightZ', 'Z Position'],
      ['streetlightMinX', 'Min X'],
      ['streetlightMaxX', 'Max X'],
      ['streetlightSize', 'Size'],
      ['streetlightOpacity', 'Opacity', 0, 1],
      ['streetlightColor', 'Color'],
      ['streetlightFadeSpeed', 'Fade Speed', 0.01, 0.5],
      ['streetlightMoveSpeed', 'Move Speed'],
    ],
  },
  {
    name: 'Tree',
    isOpen: true,
    controls: [
      ['treeX', 'X Position'],
      ['treeY', 'Y Position'],
      ['treeZ', 'Z Position'],
      ['treeScale', 'Scale', 0.001, 1, 0.001],
      ['treeRotation', 'Rotation', -PI, PI],
      ['treeWindSpeed', 'Wind Speed'],
      ['treeWindStrength', 'Wind Strength'],
      ['treeBrightness', 'Brightness', 0, 1],
    ],
  },
]
