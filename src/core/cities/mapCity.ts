import type { CityData } from './types'

interface MapCity extends Omit<CityData, 'world' | 'osm' | 'terrain' | 'assets' | 'validation'> {
  /** Name of the city's folder in `tiles/`, `streets/`, `places/` and `maps/`. */
  folder: string
  tileSize: number
  tileBounds: CityData['osm']['tileBounds']
}

/** Builds the record of a real city, which consists of map tiles at zoom 14. */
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
