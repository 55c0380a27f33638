/*
 * Maps each city id to the street and house rules that `SketchGround` reads; both London ids share
 * one object.
 */
import type { MapCityId } from '../../landmarks'
import { amsterdam } from './amsterdam'
import type { Character } from './Character'
import { london } from './london'
import { nyc } from './nyc'
import { paris } from './paris'
import { tokyo } from './tokyo'

export const characters: Record<MapCityId, Character> = {
  'london-abridged': london,
  london,
  paris,
  nyc,
  amsterdam,
  tokyo,
}
