import { cooEffectConfig } from '@/game/coo/cooEffectConfig'
import type { GameWorld } from '@/game/GameWorld'
import { follow } from '../records'
import { body, glideCycle, plumage, trail } from './bird'
import { followingCamera } from './camera'
import { cityLook } from './cityLook'
import { air, output, postProcessing } from './picture'
import { npcPigeons, wings } from './pigeons'
import { clouds, farFade, heights, windsocks } from './surroundings'

/**
 * All settings of a tuning document, in groups. The values are stored in the game: reading gives the current ones, and
 * writing takes effect at once. Lengths are world units, angles radians unless a row says degrees.
 */
export function createSettings(world: GameWorld) {
  const { playerManager, cityGrid } = world
  const { playerObject: bird, cameraController: camera, trailManager: trails } = playerManager
  if (!bird || !camera || !trails) throw new Error('Nobody flies yet')
  const { shaders, groundFog, unread } = cityLook(cityGrid)
  const settings = {
    npc: npcPigeons(world),
    pigeon: body(world, bird),
    pigeonAppearance: plumage(world, bird),
    camera: followingCamera(world, camera),
    ground: heights(world, bird),
    trail: trail(trails),
    farFade: farFade(world),
    visual: air(world, groundFog),
    postProcessing: postProcessing(world),
    renderer: output(world),
    clouds: clouds(world),
    playerGlide: glideCycle(world),
    wing: wings(world),
    shaders,
    windsock: windsocks(world),
    cooRings: follow(
      () => cooEffectConfig,
      (name) => SHAPES_RINGS.has(name) && world.cooEffectManager.rebuildRings(),
    ),
  }
  return { settings, unread }
}

export type Settings = ReturnType<typeof createSettings>['settings']

/** Settings that need new ring meshes when they change. All others are read while a coo flies. */
const SHAPES_RINGS = new Set<keyof typeof cooEffectConfig>([
  ...(['ringSpread', 'ringCount', 'ringSegments', 'ringJitter', 'ringGapProbability'] as const),
  ...(['ringThicknessBase', 'ringThicknessVariation', 'coneMinLatitude', 'coneMaxLatitude'] as const),
])
