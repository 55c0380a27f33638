import type { CityId } from './cities/types'

// Which files a build contains. Each build replaces this module with one of its own (`assets/vitePlugin.ts`).

/** Cities whose files are part of the build. Null where the files of any city are made on request. */
export const carriedCities: readonly CityId[] | null = null

/** Hash of the files in each folder of the asset tree, by its path: "images", "tiles/paris". */
export const fileVersions: Readonly<Record<string, string>> = {}
