import type { Folder } from '../../../panel'
import {
  closeFlock,
  flockBeforeSigns,
  flockBehind,
  flyingPigeon,
  perchedPigeons,
  perchWire,
  pigeonSilhouette,
  wires,
} from './birds'
import { buildingWindows, cityscape, proceduralTrees, terrain, treePosition } from './city'
import { postprocessing } from './picture'
import { type Fonts, sign, signAppearance, signPole, signPole2 } from './signs'
import { bokeh, clouds, fog, sky, stars } from './sky'
import { camera, lighting, rimLight, sceneElements } from './stage'

/** All that the studio's panel shows, from top to bottom. */
export const studioRows = (fonts: Fonts): Folder['rows'] => [
  ['⏸ Pause Animations', 'pauseAnimations'],
  camera,
  lighting,
  sign('sign1', 'Sign: Zoduzu', fonts),
  sign('sign2', 'Sign: Dunmerrow', fonts),
  signPole,
  signPole2,
  signAppearance(fonts),
  sky,
  stars,
  bokeh,
  fog,
  sceneElements,
  clouds,
  cityscape,
  buildingWindows,
  treePosition,
  terrain,
  proceduralTrees,
  pigeonSilhouette,
  flyingPigeon,
  rimLight,
  flockBehind,
  flockBeforeSigns,
  closeFlock,
  wires,
  perchWire,
  perchedPigeons,
  postprocessing,
  ['Copy Settings', '/actions.copySettings'],
]
