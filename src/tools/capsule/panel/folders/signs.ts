/*
 * Describes the controls for the two signs, their poles and the look that both signs share, as
 * plain data that `openPanel` hands to `addRows`. A row holds a label, the path of a parameter
 * and, for a slider, its minimum, maximum and step; an object in third place offers a choice
 * instead. Paths start at `params`, which `openPanel` passes as `at`, while a leading slash starts
 * at the root, where `actions` stands beside `params`. Groups with `isSlow` have no title and
 * belong to the folder around them.
 */
import type { Folder } from '../../../panel'

/**
 * Limits the rotation sliders, as the angles of signs and poles are radians. From -PI to PI is one
 * full turn, and the default `sign1RotX` of `-Math.PI` lies exactly on the lower limit.
 */
const { PI } = Math

/**
 * Labels with the stored value for each, which has to be one of `FontStyle`. A sign's own style
 * starts as null, which is no choice here, but `ensurePerSignTypographyDefaults` replaces it with
 * the common `fontStyle` when a preset is applied.
 */
const FONT_STYLES = { Normal: 'normal', Italic: 'italic' }
/**
 * The values have to be those of `SignStyle`; a style without an entry here can't be chosen in the
 * panel.
 */
const TEXT_TREATMENTS = {
  'Street Sign': 'streetSign',
  'Chunky 3D Text': 'chunky3DText',
  'Chunky 3D on Street Sign': 'chunky3DOnStreetSign',
}

/** Labels of fonts, with the value of `fontFamily` for each. */
export type Fonts = Readonly<Record<string, string>>

/** Creates the folder of one sign. */
export const sign = (name: 'sign1' | 'sign2', title: string, fonts: Fonts): Folder => ({
  title,
  rows: [
    ['X', `${name}X`, -10, 10, 0.01],
    ['Y', `${name}Y`, -10, 10, 0.01],
    ['Z', `${name}Z`, -10, 10, 0.01],
    ['Rot X', `${name}RotX`, -PI, PI, 0.01],
    ['Rot Y', `${name}RotY`, -PI, PI, 0.01],
    ['Rot Z', `${name}RotZ`, -PI, PI, 0.01],
    ['Scale', `${name}Scale`, 0.1, 5, 0.01],
    ['Arrow Shape', `${name}Arrow`],
    ['Arrow Left', `${name}ArrowLeft`],
    {
      isSlow: true,
      rows: [
        ['Text Padding', `${name}TextPadding`, 20, 300, 2],
        ['Font Size', `${name}FontSize`, 36, 1200, 2],
        ['Font Weight', `${name}FontWeight`, 100, 900, 100],
      ],
    },
    ['Font Style', `${name}FontStyle`, FONT_STYLES],
    { isSlow: true, rows: [['Letter Spacing', `${name}LetterSpacing`, -40, 80, 1]] },
    ['Text Offset Y', `${name}TextOffsetY`, -50, 50, 1],
    ['Font Family', `${name}FontFamily`, fonts],
    ['Export (3x PNG)', `/actions.${name}Export`],
  ],
})

/**
 * A row with only a label and a path names no kind of control, so that has to follow from the
 * value: `showPole` holds a boolean, `poleColor` a colour string. `poleY` is the lower end of the
 * pole, not its middle.
 */
export const signPole: Folder = {
  title: 'Sign Pole',
  rows: [
    ['Show', 'showPole'],
    ['X', 'poleX', -15, 3, 0.01],
    ['Y', 'poleY', -10, 3, 0.01],
    ['Z', 'poleZ', -10, 10, 0.01],
    ['Rot Y', 'poleRotY', -PI, PI, 0.01],
    ['Rot Z', 'poleRotZ', -PI, PI, 0.01],
    {
      isSlow: true,
      rows: [
        ['Height', 'poleHeight', 0.5, 15, 0.1],
        ['Radius', 'poleRadius', 0.01, 0.5, 0.005],
        ['Color', 'poleColor'],
      ],
    },
    ['Realistic Metal', 'poleRealistic'],
    ['Brackets', 'showBrackets'],
    { isSlow: true, rows: [['Bracket Thickness', 'bracketRadius', 0.01, 0.5, 0.005]] },
    ['Bracket Extension', 'bracketExtension', -1, 2, 0.01],
  ],
}

/**
 * Has no rows for colour, metal or brackets, because the defaults hold no such parameters for this
 * pole. A new row needs its parameter in `signDefaults` first, or the panel's test fails on an
 * unknown path.
 */
export const signPole2: Folder = {
  title: 'Sign Pole 2',
  rows: [
    ['Show', 'showPole2'],
    ['X', 'pole2X', -15, 3, 0.01],
    ['Y', 'pole2Y', -10, 3, 0.01],
    ['Z', 'pole2Z', -10, 10, 0.01],
    ['Rot Y', 'pole2RotY', -PI, PI, 0.01],
    ['Rot Z', 'pole2RotZ', -PI, PI, 0.01],
    {
      isSlow: true,
      rows: [
        ['Height', 'pole2Height', 0.5, 15, 0.1],
        ['Radius', 'pole2Radius', 0.01, 0.5, 0.005],
      ],
    },
  ],
}

/** Creates the folder with the parameters that both signs have in common. */
export const signAppearance = (fonts: Fonts): Folder => ({
  title: 'Sign Appearance',
  rows: [
    ['Scale', 'signScale', 0.1, 10, 0.01],
    ['Text Treatment', 'signStyle', TEXT_TREATMENTS],
    ['Border', 'borderColor'],
    ['Face', 'faceColor'],
    ['Text', 'textColor'],
    ['Border Rough', 'signBorderRoughness', 0, 1, 0.01],
    ['Border Metal', 'signBorderMetalness', 0, 1, 0.01],
    ['Border Emissive', 'signBorderEmissive'],
    ['Face Rough', 'signFaceRoughness', 0, 1, 0.01],
    ['Face Metal', 'signFaceMetalness', 0, 1, 0.01],
    ['Face Emissive', 'signFaceEmissive'],
    ['Face Emissive Int', 'signFaceEmissiveIntensity', 0, 5, 0.01],
    ['Face Emissive Map', 'signFaceEmissiveMapEnabled'],
    {
      isSlow: true,
      rows: [
        ['Font Size', 'fontSize', 36, 1200, 2],
        ['Font Weight', 'fontWeight', 100, 900, 100],
      ],
    },
    ['Font Style', 'fontStyle', FONT_STYLES],
    ['Font Family', 'fontFamily', fonts],
    { isSlow: true, rows: [['Text Padding', 'textPadding', 20, 300, 2]] },
    ['Text Offset Y', 'signTextOffsetY', -50, 50, 1],
    {
      isSlow: true,
      rows: [
        ['signHeight', 'signHeight', 0.2, 2, 0.01],
        ['signDepth', 'signDepth', 0.01, 0.5, 0.005],
      ],
    },
    ['3D Extrude', 'chunkyTextDepth', 0.01, 1.5, 0.005],
    {
      isSlow: true,
      rows: [
        ['borderWidth', 'borderWidth', 0.01, 0.08, 0.005],
        ['cornerRadius', 'cornerRadius', 0, 0.1, 0.005],
      ],
    },
    ['Gradient', 'signGradientEnabled'],
    ['Gradient Color', 'signGradientColor'],
    ['Gradient Angle', 'signGradientAngle', 0, 360, 5],
    ['Gradient Strength', 'signGradientStrength', 0, 1, 0.05],
    ['Inner Line', 'signInnerBorderOpacity', 0, 1, 0.05],
    ['Margin Color', 'signInnerBorderMarginColor'],
    ['Margin Opacity', 'signInnerBorderMarginOpacity', 0, 1, 0.05],
    ['Drop Shadow', 'signDropShadowEnabled'],
    ['Shadow Opacity', 'signDropShadowOpacity', 0, 0.3, 0.01],
    ['Shadow Offset X', 'signDropShadowOffsetX', -0.2, 0.2, 0.005],
    ['Shadow Offset Y', 'signDropShadowOffsetY', -0.2, 0.2, 0.005],
    ['Shadow Scale', 'signDropShadowScale', 1, 1.08, 0.001],
    ['Grain', 'signWeatheringGrain', 0, 0.2, 0.01],
    ['Vignette', 'signWeatheringVignette', 0, 0.2, 0.01],
    ['Scratches', 'signScratches', 0, 0.5, 0.01],
    ['Scratch Count', 'signScratchCount', 5, 200, 1],
    ['Rivets', 'signRivets'],
  ],
})
