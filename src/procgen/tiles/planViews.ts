import type { CityCells } from '../CityCells'
import type { CellStreet } from '../cells/cell'
import {
  clipPolylineToRect,
  meets,
  type Point,
  type Polygon,
  type Polyline,
  polygonBounds,
  polygonCentroid,
  type Rect,
} from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import { ROAD_WIDTHS } from '../planFrame'
import type { District, RoadClass } from '../records'

/** A main road as maps draw it. */
export interface RoadPolyline {
  type: RoadClass
  width: number
  points: Polyline
}

/** What maps draw of the cells in an area. */
export interface PreviewFeatures {
  streets: CellStreet[]
  parks: Polygon[]
  blocks: Polygon[]
  blockDetails: { poly: Polygon; district: District; density: number }[]
  surfaces: { kind: 'paved' | 'grass'; poly: Polygon }[]
  ponds: Polygon[]
}

export const roadPolylines = (ground: CityGround, area: Rect): RoadPolyline[] =>
  ground
    .roadsIn(area)
    .flatMap(({ type, points }) =>
      clipPolylineToRect(points, area).map((piece) => ({ type, width: ROAD_WIDTHS[type], points: piece })),
    )

/** Map features of the cells whose centre lies in an area, so that neighbouring areas never share a cell. */
export function previewFeatures(cells: CityCells, area: Rect): PreviewFeatures {
  return gatherFeatures(cells, area, ({ x, z }) => x >= area.minX && x < area.maxX && z >= area.minZ && z < area.maxZ)
}

/** Map features for a picture of an area: everything that reaches into it, and some parks and squares beside it. */
export function reachingFeatures(cells: CityCells, area: Rect): PreviewFeatures {
  const features = gatherFeatures(cells, area, () => true)
  features.streets = features.streets.filter(({ points }) => meets(polygonBounds(points), area))
  return features
}

function gatherFeatures(cells: CityCells, area: Rect, isWanted: (center: Point) => boolean): PreviewFeatures {
  const { ground } = cells
  const features: PreviewFeatures = {
    streets: [],
    parks: [...ground.parksIn(area)],
    blocks: [],
    blockDetails: [],
    surfaces: [],
    ponds: [],
  }
  for (const place of ground.cellsIn(area)) {
    const cell = cells.layout(place)
    if (cell.isWater || !isWanted(cell.center)) continue
    // Mapped cells have countless small gardens behind houses, which would clutter a map.
    if (cell.layout !== 'mapped') for (const { kind, poly } of cell.surfaces) features.surfaces.push({ kind, poly })
    features.ponds.push(...cell.ponds)
    if (cell.parkPoly) {
      features.parks.push(cell.parkPoly)
      continue
    }
    features.streets.push(...cell.streets)
    cell.blocks.forEach((poly, i) => {
      const middle = polygonCentroid(poly)
      if (cell.blockInteriors[i]?.kind === 'plaza' || ground.waterSignedDist(middle.x, middle.z) <= 0) return
      features.blocks.push(poly)
      features.blockDetails.push({ poly, district: cell.district, density: cell.density })
    })
  }
  return features
}
