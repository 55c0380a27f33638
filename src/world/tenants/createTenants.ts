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
 * Creates the tenants of the city's tiles. They are called in the order of this list, and disposed of in reverse order.
 * To add a tenant, create it here and give it an entry with the `container` of all that it draws and with calls of its
 * methods for the city's events. If other code needs it, make it a field of `CityState` too.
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
      container: streetLabels.names.container,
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
    },
    traffic: {
      container: traffic.container,
      tick: ({ dt, camera }) => traffic.update(dt, camera),
      dispose: () => traffic.dispose(),
    },
    lamps: {
      container: lamps?.container,
      dispose: () => lamps?.dispose(),
    },
    chimneySmoke: {
      container: chimneySmoke.container,
      enter: (tile) => chimneySmoke.loadForTile(tile),
      leave: ({ tileKey }) => chimneySmoke.unloadForTile(tileKey),
      tick: ({ time }) => chimneySmoke.update(time),
      dispose: () => chimneySmoke.dispose(),
    },
    buoys: {
      container: buoys.container,
      enter: (tile) => buoys.createBuoysForTile(tile, config.tileSize),
      leave: ({ tileKey }) => buoys.removeFromTile(tileKey),
      tick: ({ time }) => buoys.update(time),
      dispose: () => buoys.dispose(),
    },
    windsocks: {
      container: windsocks.container,
      enter: ({ section: { tileKey, heights }, center: { x, z } }) =>
        windsocks.onTileLoaded(tileKey, x, z, config.tileSize, heights),
      leave: ({ tileKey }) => windsocks.onTileUnloaded(tileKey),
      tick: ({ time }) => windsocks.update(time),
      dispose: () => windsocks.dispose(),
    },
    rooftops: {
      enter: (tile) => rooftops?.onTileLoaded(tile, config.tileSize),
      leave: ({ tileKey }) => rooftops?.onTileUnloaded(tileKey),
    },
  }
}
