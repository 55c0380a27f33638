import type { CityscapeCity } from '../../params/defaults/city'

/** The middle tile of a city: its column and row on the map at zoom 14. */
export interface CenterTile {
  readonly centerX: number
  readonly centerY: number
  /** Width of a tile, metres. */
  readonly tileSize: number
}

/** The middle tile of each city in a poster, which also shows the eight tiles around it. */
export const CITYSCAPE_CENTER_TILES: Readonly<Record<CityscapeCity, CenterTile>> = {
  nyc: { centerX: 4825, centerY: 6157, tileSize: 1852 },
  london: { centerX: 8186, centerY: 5448, tileSize: 1522 },
  paris: { centerX: 8293, centerY: 5636, tileSize: 1614 },
  tokyo: { centerX: 14552, centerY: 6451, tileSize: 1986 },
  edinburgh: { centerX: 8141, centerY: 5184, tileSize: 1522 },
  amsterdam: { centerX: 8415, centerY: 5383, tileSize: 1522 },
}

export interface CityTile {
  /** Name of the tile, such as "14_8186_5448". */
  readonly key: string
  /** Position of the tile's middle, metres from the middle of the city. */
  readonly x: number
  readonly z: number
}

export const tilesAround = ({ centerX, centerY, tileSize }: CenterTile): CityTile[] =>
  [-1, 0, 1].flatMap((i) =>
    [-1, 0, 1].map((j) => ({ key: `14_${centerX + i}_${centerY + j}`, x: i * tileSize, z: j * tileSize })),
  )
