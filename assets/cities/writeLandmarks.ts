import { writeFileSync } from 'node:fs'
import { landmarkNames, mapCityIds } from './landmarks'

/** After a change to the landmark tables: node scripts/load.mjs assets/cities/writeLandmarks.ts */
export default function writeLandmarks(): void {
  for (const city of mapCityIds) {
    const file = new URL(`../../src/core/cities/landmarks/${city}.json`, import.meta.url)
    writeFileSync(file, `${JSON.stringify(landmarkNames(city), null, 2)}\n`)
  }
}
