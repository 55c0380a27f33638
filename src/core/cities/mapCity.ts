import type { CityData } from './types'

interface MapCity extends Omit<CityData, 'world' | 'osm' | 'terrain' | 'assets' | 'validation'> {
  /** The city's folder under each of the four roots. */
  folder: string
  tileSize: number
  tileBounds: CityData['osm']['tileBounds']
}

/** The record of a real city, cut out of the map at zoom 14. */
export function mapCity({ folder, tileSize, tileBounds, ...city }: MapCity): CityData {
  return {
    ...city,
    world: { tileSize, unitsPerMeter: 1 },
    osm: { zoomLevel: 14, tileBounds },
    terrain: { useRuntimeDisplacement: false },
    assets: {
      tiles: `./tiles/${folder}/`,
      streets: `./streets/${folder}/`,
      places: `./places/${folder}/`,
      maps: `./maps/${folder}/`,
    },
    validation: { totalLandmarks: Object.keys(city.landmarks).length },
  }
}
