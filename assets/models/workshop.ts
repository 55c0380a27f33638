/*
 * Ties the path of each bird model to the function that builds its bytes, which runs only when
 * `make` is called.
 */
import type { Workshop } from '../workshop'
import { crowdBird } from './crowdBird'
import { playerBird } from './playerBird'

const models: Record<string, () => Promise<Uint8Array>> = {
  'models/new_pigeon/skinny-test-2.glb': playerBird,
  'models/untitled2.glb': crowdBird,
}

/** The birds of the game, modelled from curves. */
export const workshop: Workshop = {
  sources: ['assets/models'],
  files: Object.keys(models),
  // A path without a builder gives null, while a builder's failure rejects the promise.
  make: async (path) => (await models[path]?.()) ?? null,
}
