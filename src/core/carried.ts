import type { CityId } from './cities/types'

// What a build carries. It writes its own module in place of this one (`assets/vitePlugin.ts`).

/** Cities whose files came with the game. Null: they are made when somebody asks for them. */
export const carriedCities: readonly CityId[] | null = null

/** What the folders of the asset tree hold, as hashes: "images", "tiles/paris". */
export const fileVersions: Readonly<Record<string, string>> = {}
