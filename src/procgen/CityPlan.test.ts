import { expect, test } from 'vitest'
import { CityPlan } from './CityPlan'
import {
  clipPolygonToRect,
  distance2D,
  lerpPoint,
  type Point,
  type Polygon,
  type Polyline,
  pointInPolygon,
  polygonClearOfSegment,
  type Rect,
} from './geometry2d'
import type { CityGround, GroundCell, MainRoad } from './ground/CityGround'

const box = (minX: number, minZ: number, maxX: number, maxZ: number): Polygon => [
  { x: minX, z: minZ },
  { x: maxX, z: minZ },
  { x: maxX, z: maxZ },
  { x: minX, z: maxZ },
]
const edges = (poly: Polygon) => poly.map((a, i) => [a, poly[(i + 1) % poly.length]])

/**
 * Ground of two tiles: a river through three cells, a park over the corner where four cells meet, a cell turned by 29°.
 */
class RiverTown implements CityGround {
  readonly frame = { zoom: 14, baseTileX: 8000, baseTileY: 5000, tileSize: 1500, tilesX: 2, tilesY: 1 }
  readonly river = box(0, 625, 1500, 875)
  readonly park = box(1800, 300, 2200, 700)
  readonly bridge: MainRoad = {
    type: 'primary',
    points: [
      { x: 700, z: 500 },
      { x: 700, z: 1000 },
    ],
    bridge: true,
  }
  /** The turned cell. Its `kV` and `kH` are chosen so that the plan lays it out as a grid. */
  readonly turned: GroundCell = { kV: 92, kH: 2, quad: box(-170, -170, 170, 170).map((p) => turn(p, 29, 2750, 1250)) }
  readonly tower = { x: 1250, z: 250 }
  readonly #keptFree = [this.river, this.park, box(685, 500, 715, 1000)]

  waterSignedDist(x: number, z: number): number {
    return pointInPolygon({ x, z }, this.river) ? -100 : 100
  }
  densityAt = () => 0.5
  parkFieldAt = () => 0
  inCentralPark = () => false
  districtAt = (x: number, z: number) => (this.hasTowersAt(x, z) ? 'downtown' : 'residential')
  hasTowersAt = (x: number, z: number) => distance2D({ x, z }, this.tower) < 250
  heightAt = (x: number, z: number, metres: number) => (this.hasTowersAt(x, z) ? 300 : metres)

  cellsIn(area: Rect): GroundCell[] {
    const cells = [this.turned]
    for (let kV = 0; kV < 5; kV++) {
      for (let kH = 0; kH < 3; kH++) {
        cells.push({ kV, kH, quad: box(500 * kV, 500 * kH, 500 * kV + 500, 500 * kH + 500) })
      }
    }
    return cells.filter(({ quad }) => clipPolygonToRect(quad, area).length > 0)
  }
  reachRoad = (_cell: GroundCell, _edge: number, _from: Point, _ux: number, _uz: number, t: number) => t
  roadsIn = () => [this.bridge]
  parksIn = (area: Rect) => [clipPolygonToRect(this.park, area)]
  waterIn = (area: Rect) => ({ polys: [clipPolygonToRect(this.river, area)], shoreline: [] })

  clipStreet(points: Polyline): Polyline[] {
    const pieces: Point[][] = [[]]
    for (let i = 1; i < points.length; i++) {
      for (let step = 0; step <= 100; step++) {
        const p = lerpPoint(points[i - 1], points[i], step / 100)
        if (this.keepsOff([p])) pieces[pieces.length - 1].push(p)
        else pieces.push([])
      }
    }
    return pieces.filter((piece) => piece.length > 1)
  }
  isFree = (footprint: Polygon) => this.keepsOff(footprint)

  keepsOff(poly: Polygon): boolean {
    return this.#keptFree.every(
      (land) => !pointInPolygon(poly[0], land) && edges(land).every(([a, b]) => polygonClearOfSegment(poly, a, b, 1)),
    )
  }
}

function turn({ x, z }: Point, degrees: number, toX: number, toZ: number): Point {
  const angle = (degrees * Math.PI) / 180
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return { x: toX + x * cos - z * sin, z: toZ + x * sin + z * cos }
}

test('a plan builds on any ground and keeps its rivers, parks and bridges free', () => {
  const town = new RiverTown()
  const plan = new CityPlan(7, town)
  const inPlan = (points: Polyline, gx: number) => points.map((p) => ({ x: p.x + 1500 * gx + 750, z: p.z + 750 }))
  const tiles = [0, 1].map((gx) => plan.realizeTile(gx, 0))
  const buildings = [0, 1].flatMap((gx) =>
    plan.getTileBuildings(gx, 0).map((record) => ({ ...record, poly: inPlan(record.poly, gx) })),
  )
  expect(buildings.length).toBeGreaterThan(1000)
  expect(buildings.filter(({ poly }) => !town.keepsOff(poly))).toEqual([])

  const [bridge, ...streets] = tiles.flatMap(({ gx, roads }) =>
    roads.map((road) => ({ ...road, points: inPlan(road.points, gx) })),
  )
  expect(bridge).toMatchObject({ bridge: true, points: town.bridge.points })
  expect(streets.filter(({ points }) => !points.every((p) => town.keepsOff([p])))).toEqual([])
  const surfaces = tiles.flatMap(({ gx, surfaces }) => surfaces.map(({ poly }) => inPlan(poly, gx)))
  expect(surfaces.length).toBeGreaterThan(5)
  expect(surfaces.filter((poly) => !town.keepsOff(poly))).toEqual([])

  const towers = buildings.filter(({ yTop, roofFeature }) => yTop === 300 && !roofFeature)
  expect(towers.length).toBeGreaterThan(0)
  expect(towers.every(({ poly: [p] }) => distance2D(p, town.tower) < 300)).toBe(true)

  const turned = buildings.filter(({ poly }) => pointInPolygon(poly[0], town.turned.quad))
  const angles = new Set(turned.map(({ angle }) => Math.round((angle * 180) / Math.PI + 360) % 90))
  expect([turned.length > 50, [...angles]]).toEqual([true, [29]])
})
