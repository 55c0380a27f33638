import type { PerspectiveCamera } from 'three'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../params/capsuleParams'
import { createCity } from './city/createCity'
import { createClouds } from './createClouds'
import { createFlocks } from './createFlocks'
import { createLights } from './createLights'
import { createFlyingPigeon } from './flyingPigeon/createFlyingPigeon'
import type { Poster } from './Poster'
import { createTree } from './scenery/createTree'
import { createTitleSigns } from './signs/createTitleSigns'
import { createPigeonSilhouette } from './silhouette/createPigeonSilhouette'
import { createStreetlights } from './streetlights/createStreetlights'
import { createPerchWire } from './wires/createPerchWire'
import { createWires } from './wires/createWires'

/** Functions that create the elements of the picture. Elements from files appear once they are loaded. */
export const ELEMENTS: readonly ((params: CapsuleParams, camera: PerspectiveCamera, poster: Poster) => Scenery)[] = [
  createLights,
  createCity,
  createTree,
  createClouds,
  createFlocks,
  createFlyingPigeon,
  createTitleSigns,
  createWires,
  createPerchWire,
  createStreetlights,
  createPigeonSilhouette,
]
