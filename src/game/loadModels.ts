/*
 * Reads both bird models in parallel and turns a failed read into null with a warning, so one
 * broken file doesn't cost the other.
 */
import { readModel } from '@/render/models'
import type { GameModels } from './GameWorld'

const PLAYER_MODEL = './models/new_pigeon/skinny-test-2.glb'
const PIGEON_MODEL = './models/untitled2.glb'

export async function loadModels(): Promise<GameModels> {
  const [player, pigeon] = await Promise.all([load(PLAYER_MODEL, 'player'), load(PIGEON_MODEL, 'NPC pigeon')])
  if (player && player.animations.length === 0) console.warn('No animations found in the player model')
  // The player keeps its animations along with its scene; the pigeon is reduced to its scene.
  return { player, pigeon: pigeon?.scene ?? null }
}

async function load(path: string, what: string) {
  try {
    return await readModel(path)
  } catch (error) {
    console.warn(`Failed to load ${what} model, using fallback`, error)
    return null
  }
}
