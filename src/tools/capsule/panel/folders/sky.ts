/*
 * Describes the controls of the painted sky, stars, bokeh, fog and clouds as constant folders,
 * which need no list of fonts as the sign folders do. Sizes of sun, stars and bokeh are
 * thousandths of the picture's height, so they grow with the format.
 */
import type { Folder } from '../../../panel'

/**
 * Positions are shares of the picture, with Y from the top, and `swirlAngle` is in degrees. A
 * `sunSize` of 163 gives about 115 pixels in a picture 706 pixels high.
 */
export const sky: Folder = {
  title: 'Sky',
  rows: [
    ['skyTopColor', 'skyTopColor'],
    ['skyMidColor', 'skyMidColor'],
    ['skyBottomColor', 'skyBottomColor'],
    ['Swirls', 'showSkySwirls'],
    ['Swirl Opacity', 'swirlOpacity', 0, 1, 0.01],
    ['Swirl Scale', 'swirlScale', 0.3, 3, 0.05],
    ['Swirl Angle', 'swirlAngle', -180, 180, 1],
    ['Swirl Center X', 'swirlCenterX', 0, 1, 0.01],
    ['Swirl Center Y', 'swirlCenterY', 0, 1, 0.01],
    ['Swirl Lines', 'swirlCount', 2, 20, 1],
    ['Swirl Gap', 'swirlGap', 1, 15, 0.5],
    ['Swirl Width', 'swirlWidth', 1, 100, 0.5],
    ['Thick/Thin', 'swirlThickVar', 0, 3, 0.01],
    ['Swirl Warm', 'swirlColor1'],
    ['Swirl Pink', 'swirlColor2'],
    ['Swirl Soft', 'swirlColor3'],
    ['Swirl Seed', 'swirlSeed', 1, 200, 1],
    ['Sun Disc', 'showSun'],
    ['Sun Pos X', 'sunX', 0, 1, 0.01],
    ['Sun Pos Y', 'sunY', 0, 1, 0.01],
    ['Sun Size', 'sunSize', 5, 600, 1],
    ['Glow Size', 'sunGlowSize', 20, 1200, 1],
    ['Sun Color', 'sunColor'],
  ],
}

/**
 * A `starConcentration` of 0 spreads the stars evenly.
 */
export const stars: Folder = {
  title: 'Stars',
  rows: [
    ['Enable', 'showStars'],
    ['Count', 'starCount', 10, 500, 1],
    ['Size', 'starSize', 0.5, 8, 0.1],
    ['Glow', 'starGlow', 0, 20, 0.5],
    ['Opacity', 'starOpacity', 0, 1, 0.01],
    ['Color', 'starColor'],
    ['Top Bias', 'starConcentration', 0, 1, 0.01],
    ['Seed', 'starSeed', 1, 999, 1],
  ],
}

/**
 * The default sizes of 8 and 45 are about 5.6 and 32 pixels at a height of 706.
 */
export const bokeh: Folder = {
  title: 'Bokeh',
  rows: [
    ['Enable', 'showBokeh'],
    ['Count', 'bokehCount', 1, 80, 1],
    ['Min Size', 'bokehMinSize', 2, 30, 1],
    ['Max Size', 'bokehMaxSize', 10, 100, 1],
    ['Opacity', 'bokehOpacity', 0, 0.5, 0.01],
    ['Color 1', 'bokehColor1'],
    ['Color 2', 'bokehColor2'],
    ['Color 3', 'bokehColor3'],
    ['Seed', 'bokehSeed', 1, 999, 1],
  ],
}

/**
 * Ground fog has its full strength up to `groundFogLevel` and fades over `groundFogHeight` above
 * it: with the defaults, from 19 to about 77.
 */
export const fog: Folder = {
  title: 'Fog',
  rows: [
    ['Enable', 'showFog'],
    ['Color', 'fogColor'],
    ['Near', 'fogNear', 1, 200, 1],
    ['Far', 'fogFar', 10, 600, 1],
    ['Strength', 'fogStrength', 0.01, 2, 0.01],
    ['Ground Strength', 'groundFogStrength', 0, 1, 0.01],
    ['Ground Height', 'groundFogHeight', 1, 425, 1],
    ['Ground Level', 'groundFogLevel', -50, 200, 1],
  ],
}

/**
 * The switch for clouds, `showClouds`, is in `sceneElements`.
 */
export const clouds: Folder = {
  title: 'Clouds',
  rows: [
    ['Opacity', 'cloudOpacity', 0, 1, 0.05],
    ['X Position', 'cloudX', -30, 30, 0.5],
    ['Y Position', 'cloudY', -30, 30, 0.5],
    ['Z Position', 'cloudZ', -50, 0, 1],
    ['Z Offset', 'cloudZOffset', -50, 0, 0.5],
  ],
}
