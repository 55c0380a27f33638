import type { CityscapeCity } from '../../params/defaults/city'

/** On the map at zoom 14. */
export interface CenterTile {
  readonly centerX: number
  readonly centerY: number
  /** From one tile to the next, metres. */
  readonly tileSize: number
}

/** The middle of what a poster shows of a city. The tiles around it are there, too. */
export const CITYSCAPE_CENTER_TILES: Readonly<Record<CityscapeCity, CenterTile>> = {
  nyc: { centerX: 4825, centerY: 6157, tileSize: 1852 },
  london: { centerX: 8186, centerY: 5448, tileSize: 1522 },
  paris: { centerX: 8293, centerY: 5636, tileSize: 1614 },
  tokyo: { centerX: 14552, centerY: 6451, tileSize: 1986 },
  edinburgh: { centerX: 8141, centerY: 5184, tileSize: 1522 },
  amsterdam: { centerX: 8415, centerY: 5383, tileSize: 1522 },
}

export interface CityTile {
  /** "14_8186_5448" */
  readonly key: string
  /** Its middle, metres from that of the city. */
  readonly x: number
  readonly z: number
}

export const tilesAround = ({ centerX, centerY, tileSize }: CenterTile): CityTile[] =>
  [-1, 0, 1].flatMap((i) =>
    [-1, 0, 1].map((j) => ({ key: `14_${centerX + i}_${centerY + j}`, x: i * tileSize, z: j * tileSize })),
  )
