import type { CityId } from './types'

/**
 * Tiles of real cities, as "column,row" from the north-west corner, from which one sees hardly a house in the direction
 * of the city's middle. No game begins there.
 */
const bareTiles: Partial<Record<CityId, readonly string[]>> = {
  paris: ['1,2', '9,5', '10,5'], // the Bois de Boulogne and the Bois de Vincennes
  nyc: ['2,2', '1,4', '1,9', '8,2', '8,3'], // the Hudson, the harbour and Flushing Bay
  tokyo: ['10,7', '10,8', '8,9', '9,10'], // the bay
}

export const isBareTile = (city: CityId, column: number, row: number): boolean =>
  bareTiles[city]?.includes(`${column},${row}`) ?? false
