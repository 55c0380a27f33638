import { sectionKey } from '@/core/tileMaths'
import { Buoys } from '../buoys/Buoys'
import type { City } from '../City'
import { StreetLabels } from '../labels/StreetLabels'
import { loadRoads } from '../roads/loadRoads'
import { canAffordLamps, RoadLamps } from '../roads/RoadLamps'
import { RoadTraffic } from '../roads/RoadTraffic'
import { canLand, Rooftops } from '../roofs/Rooftops'
import { ChimneySmoke } from '../smoke/ChimneySmoke'
import { WindsockManager } from '../windsocks/WindsockManager'
import type { Tenant } from './Tenants'

/**
 * Who lives on the city's tiles. They move in from top to bottom, and at a game's end the last one goes first. A new
 * tenant is made here and gets a row, which turns the city's news into its own calls. If others ask for it by name, it is
 * a field of `CityState` too.
 */
export function createTenants(city: City): Record<string, Tenant> {
  const { walls, landmarks, config } = city
  const streetLabels = new StreetLabels(city)
  const traffic = new RoadTraffic()
  const lamps = canAffordLamps() ? new RoadLamps() : null
  const chimneySmoke = new ChimneySmoke()
  const buoys = new Buoys()
  const windsocks = new WindsockManager()
  const rooftops = canLand() ? new Rooftops() : null
  for (const [name, thing] of Object.entries({ traffic, lamps, chimneySmoke, buoys, windsocks })) {
    if (!thing) continue
    thing.container.name = name
    city.container?.add(thing.container)
  }
  city.streetLabels = streetLabels
  city.roadTraffic = traffic
  city.chimneySmoke = chimneySmoke
  city.windsockManager = windsocks
  city.rooftops = rooftops
  return {
    walls: {
      leave: ({ gx, gz }) => walls.clear(sectionKey(gx, gz)),
      dispose: () => walls.dispose(),
    },
    landmarks: {
      leave: ({ tileKey }) => landmarks.remove(tileKey),
      tick: ({ time }) => landmarks.setTime(time),
      dispose: () => landmarks.dispose(),
    },
    streetLabels: {
      enter: (tile) => streetLabels.onTileLoaded(tile),
      leave: (section) => streetLabels.onTileUnloaded(section),
      dispose: () => streetLabels.dispose(),
    },
    roads: {
      async enter({ section, turn }) {
        const { tileKey, heights } = section
        const streets = await loadRoads(tileKey, turn)
        if (await turn()) traffic.onTileLoaded(tileKey, streets, heights)
        if (await turn()) lamps?.onTileLoaded(tileKey, streets, heights)
      },
      leave({ tileKey }) {
        traffic.onTileUnloaded(tileKey)
        lamps?.onTileUnloaded(tileKey)
      },
      tick: ({ dt, camera }) => traffic.update(dt, camera),
      dispose() {
        lamps?.dispose()
        traffic.dispose()
      },
    },
    chimneySmoke: {
      enter: (tile) => chimneySmoke.loadForTile(tile),
      leave: ({ tileKey }) => chimneySmoke.unloadForTile(tileKey),
      tick: ({ time }) => chimneySmoke.update(time),
      dispose: () => chimneySmoke.dispose(),
    },
    buoys: {
      enter: (tile) => buoys.createBuoysForTile(tile, config.tileSize),
      leave: ({ tileKey }) => buoys.removeFromTile(tileKey),
      tick: ({ time }) => buoys.update(time),
      dispose: () => buoys.dispose(),
    },
    windsocks: {
      enter: ({ section: { tileKey, heights }, center: { x, z } }) =>
        windsocks.onTileLoaded(tileKey, x, z, config.tileSize, heights),
      leave: ({ tileKey }) => windsocks.onTileUnloaded(tileKey),
      tick: ({ time }) => windsocks.update(time),
      dispose: () => windsocks.dispose(),
    },
    rooftops: {
      enter: (tile) => rooftops?.onTileLoaded(tile, config.tileSize),
      leave: ({ tileKey }) => rooftops?.onTileUnloaded(tileKey),
      dispose() {},
    },
  }
}
