import type { CityCells } from '../CityCells'
import {
  clipPolygonToRect,
  clipPolylineToRect,
  type Point,
  type Polygon,
  polygonBounds,
  polylineLength,
  type Rect,
} from '../geometry2d'
import type { MainRoad } from '../ground/CityGround'
import { ROAD_WIDTHS } from '../planFrame'
import type { District, ParkPath, RealizedTile } from '../records'
import { tileFrame, toTile } from './tileFrame'

/** Gathers the ground of a tile from its main roads, its cells and the sea. */
export function realizeTile(gx: number, gz: number, cells: CityCells): RealizedTile {
  const { ground } = cells
  const frame = tileFrame(gx, gz, ground.frame.tileSize)
  const tile: RealizedTile = {
    gx,
    gz,
    tileX: ground.frame.baseTileX + gx,
    tileY: ground.frame.baseTileY + gz,
    roads: [],
    parks: [],
    paths: [],
    surfaces: [],
    ponds: [],
    featureSpots: [],
    water: [],
    shoreline: [],
  }
  const addRoad = ({ type, points, bridge }: MainRoad, district: District | null) => {
    for (const piece of clipPolylineToRect(points, frame)) {
      if (isStub(piece, frame)) continue
      const road = { type, district, width: ROAD_WIDTHS[type], points: toTile(piece, frame) }
      tile.roads.push(bridge ? { ...road, bridge } : road)
    }
  }
  const addPath = ({ points, width }: ParkPath) => {
    for (const piece of clipPolylineToRect(points, frame)) {
      if (polylineLength(piece) >= 6) tile.paths.push({ width, points: toTile(piece, frame) })
    }
  }
  const addPark = (park: Polygon) => {
    const poly = clipPolygonToRect(park, frame)
    if (poly.length >= 3) tile.parks.push(toTile(poly, frame))
  }

  for (const road of ground.roadsIn(frame)) addRoad(road, null)
  for (const park of ground.parksIn(frame)) addPark(park)
  for (const path of ground.pathsIn?.(frame) ?? []) addPath(path)
  for (const place of ground.cellsIn(frame)) {
    const cell = cells.layout(place)
    if (cell.isWater) continue
    // Without a district a street gets no trees: along mapped streets houses stand where these would be.
    for (const street of cell.streets) addRoad(street, cell.layout === 'mapped' ? null : street.district)
    for (const { width, points } of cell.paths) {
      for (const piece of ground.clipStreet(points)) addPath({ width, points: piece })
    }
    for (const { kind, trees, poly } of cell.surfaces) {
      const clipped = clipPolygonToRect(poly, frame)
      if (clipped.length >= 3) tile.surfaces.push({ kind, trees, poly: toTile(clipped, frame) })
    }
    for (const { center, radius, clearRadius } of cell.features) {
      tile.featureSpots.push({ x: center.x - frame.cx, z: center.z - frame.cz, r: clearRadius ?? radius + 3 })
    }
    for (const pond of cell.ponds) if (isWithin(pond, frame)) tile.ponds.push(toTile(pond, frame))
    if (cell.parkPoly) addPark(cell.parkPoly)
  }

  const { polys, shoreline } = ground.waterIn(frame, 4)
  tile.water = polys.map((poly) => toTile(poly, frame))
  tile.shoreline = shoreline.map(({ a, b }) => {
    const [from, to] = toTile([a, b], frame)
    return { a: from, b: to }
  })
  return tile
}

/** Whether a piece of road is under 4 m long and doesn't continue on the neighbouring tile. */
function isStub(piece: readonly Point[], { minX, minZ, maxX, maxZ }: Rect): boolean {
  const isOnBorder = ({ x, z }: Point) =>
    Math.min(Math.abs(x - minX), Math.abs(x - maxX), Math.abs(z - minZ), Math.abs(z - maxZ)) <= 1e-6
  return polylineLength(piece) < 4 && !isOnBorder(piece[0]) && !isOnBorder(piece[piece.length - 1])
}

function isWithin(poly: Polygon, area: Rect): boolean {
  const { minX, minZ, maxX, maxZ } = polygonBounds(poly)
  return minX >= area.minX && maxX <= area.maxX && minZ >= area.minZ && maxZ <= area.maxZ
}
