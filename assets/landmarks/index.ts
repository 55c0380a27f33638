import { getCityConfig } from '@/core/cities'
import { hashForcefieldConfig, mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import { mapCityIds } from '../cities/landmarks'
import type { Workshop } from '../workshop'
import { landmarkModels, writeModel } from './models'
import { tallModels, wallsKey, writeWalls } from './walls'

const json = (value: unknown) => Buffer.from(JSON.stringify(value))

const files = new Map<string, () => Promise<Uint8Array>>()
for (const model of landmarkModels) files.set(model.path, () => writeModel(model))
for (const city of mapCityIds) {
  const models = tallModels.filter((model) => model.city === city)
  const folder = `${getCityConfig(city).assets.tiles.slice(2)}optimized/`
  const index = { configHash: hashForcefieldConfig(mergeForcefieldConfig(city)), keys: models.map(wallsKey) }
  files.set(`${folder}landmark_forcefields_index.json`, async () => json(index))
  for (const model of models) {
    files.set(`${folder}${wallsKey(model)}_forcefields.json`, async () => json(await writeWalls(model)))
  }
}

/** Landmarks that stand in the game as models of their own, and what birds bump into there. */
export const workshop: Workshop = {
  sources: [
    'assets/landmarks',
    'assets/cities/landmarkShapes',
    'assets/cities/sketches',
    'src/core/cities',
    'src/procgen/meshes/GeometryAccumulator.ts',
    'src/world/collision',
  ],
  files: [...files.keys()],
  make: async (path) => (await files.get(path)?.()) ?? null,
}
