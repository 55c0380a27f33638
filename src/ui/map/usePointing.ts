import { shallowRef } from 'vue'
import { useGameStore } from '@/state/store'
import { type MapView, mapPixelAt, middleOf, type Point, TILE_DISPLAY_SIZE, worldToMapPixel } from './mapFrame'
import type { MapTile } from './tilesInView'

/** Distance from the middle of the window, in pixels, within which a pin is removed instead of a new one being set. */
const PIN_REACH = 24

/** What the player points at, and where its label goes, in pixels of the page. */
export interface Pointed {
  readonly left: number
  readonly top: number
  readonly landmark?: string
  readonly tile?: MapTile
}

/** Finds what the player points at, and sets and removes the player's pin. Points are those of the map's window. */
export function usePointing(view: MapView, tiles: readonly MapTile[]) {
  const store = useGameStore()
  const pointed = shallowRef<Pointed | null>(null)

  /** Finds the tile at a point. Undefined outside the city. */
  function tileBehind(point: Point): MapTile | undefined {
    const { x, y } = mapPixelAt(view, point)
    const holds = (from: number, value: number) => value >= from && value < from + TILE_DISPLAY_SIZE
    return tiles.find(({ left, top }) => holds(left, x) && holds(top, y))
  }

  function setPin(point: Point) {
    if (!tileBehind(point)) return
    const { x, y } = mapPixelAt(view, point)
    const metres = store.worldConfig.tileSize / TILE_DISPLAY_SIZE
    store.setMapPin({ worldX: x * metres, worldZ: y * metres })
  }

  return {
    pointed,

    /** Shows the label of the tile or landmark at a point. It stays where the pointer came to it. */
    pointAt(point: Point, { x, y }: Point, landmark?: string) {
      const tile = landmark ? undefined : tileBehind(point)
      if (tile === pointed.value?.tile && landmark === pointed.value?.landmark) return
      pointed.value = tile || landmark ? { left: x + 15, top: y - 10, landmark, tile } : null
    },

    setPin,

    /** Sets a pin in the middle of the window, or removes the one that is there. */
    toggleMiddlePin() {
      const middle = middleOf(view)
      const { mapPin, worldConfig } = store
      const pin = mapPin && worldToMapPixel(worldConfig, mapPin.worldX, mapPin.worldZ)
      const aim = mapPixelAt(view, middle)
      if (pin && Math.hypot(pin.x - aim.x, pin.y - aim.y) * view.zoomLevel < PIN_REACH) store.clearMapPin()
      else setPin(middle)
    },
  }
}
