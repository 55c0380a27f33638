import { setProceduralCityConfig } from '@/core/cities'

/** Makes a city from its seed, so that the store can switch to it. */
type SetupProceduralCity = (seed: number, tilesX: number, tilesY: number) => unknown

/** Without the generator a saved city has its size and its tiles, but no statue. */
export const generator: { setupProceduralCity: SetupProceduralCity } = { setupProceduralCity: setProceduralCityConfig }
