/*
 * Maps the path of each model file, and of one texture, to the function that makes its bytes, and
 * offers them as one asset builder. The paths listed in `files` are the keys of the same table, so
 * a new entry is both announced and made.
 */
import type { AssetBuilder } from '../builder'
import { crowdBird } from './crowdBird'
import { perchedBird } from './perchedBird'
import { playerBird } from './playerBird'
import { portrait } from './portrait'
import { featherTexture } from './portrait/featherTexture'
import { statue } from './statues'
import { tree } from './tree'

/**
 * Functions rather than results, so a model is built only when its path is asked for.
 */
const models: Record<string, () => Promise<Uint8Array>> = {
  'models/new_pigeon/skinny-test-2.glb': playerBird,
  'models/untitled2.glb': crowdBird,
  'models/pigeon_still.glb': perchedBird,
  'models/tree.glb': tree,
  'models/pigeon-posed-1772381242792.glb': () => portrait('proud'),
  'models/pigeon-posed-1772381236567.glb': () => portrait('curious'),
  'models/pigeon-posed-1772381290650.glb': () => portrait('cooing'),
  'models/Dove_di.png': featherTexture,
  'models/pigeon-statue-pose1.glb': () => statue(1),
  'models/pigeon-statue-pose2.glb': () => statue(2),
  'models/pigeon-statue-pose3.glb': () => statue(3),
  'models/pigeon-statue-pose4.glb': () => statue(4),
}

/** Makes the models of the game's birds, of its golden statues, and of a tree. */
export const builder: AssetBuilder = {
  files: Object.keys(models),
  // An unknown path gives null instead of an error.
  make: async (path) => (await models[path]?.()) ?? null,
}
