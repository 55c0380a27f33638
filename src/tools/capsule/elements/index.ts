import type { PerspectiveCamera } from 'three'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../params/capsuleParams'
import { createClouds } from './createClouds'
import { createFlocks } from './createFlocks'
import { createLights } from './createLights'
import { createFlyingPigeon } from './flyingPigeon/createFlyingPigeon'
import type { Poster } from './Poster'
import { createTitleSigns } from './signs/createTitleSigns'
import { createPigeonSilhouette } from './silhouette/createPigeonSilhouette'

/** What stands in the picture. What comes from a file joins the others when it is there. */
export const ELEMENTS: readonly ((params: CapsuleParams, camera: PerspectiveCamera, poster: Poster) => Scenery)[] = [
  createLights,
  createClouds,
  createFlocks,
  createFlyingPigeon,
  createTitleSigns,
  createPigeonSilhouette,
]
