import {
  Clipper,
  ClipperD,
  ClipType,
  EndType,
  FillRule,
  JoinType,
  type PathD,
  type PathsD,
  PolyTreeD,
} from 'clipper2-ts'
import type { Point, Polygon, Polyline, Rect } from '@/procgen/geometry2d'

/** An area with any number of parts and holes. Outlines turn one way, holes the other. Clipper calls our z "y". */
export type Region = PathsD

const toPath = (points: Polyline): PathD => points.map(({ x, z }) => ({ x, y: z }))
export const toPoints = (path: PathD): Point[] => path.map(({ x, y }) => ({ x, z: y }))

export const regionOf = (polygons: readonly Polygon[]): Region =>
  Clipper.unionD(
    polygons.map((polygon) => {
      const path = toPath(polygon)
      return Clipper.isPositiveD(path) ? path : Clipper.reversePathD(path)
    }),
    FillRule.NonZero,
  )

export const join = (...regions: Region[]): Region => Clipper.unionD(regions.flat(), FillRule.NonZero)
export const subtract = (from: Region, what: Region): Region => Clipper.differenceD(from, what, FillRule.NonZero)
export const overlap = (a: Region, b: Region): Region => Clipper.intersectD(a, b, FillRule.NonZero)
export const grow = (region: Region, metres: number): Region =>
  Clipper.inflatePathsD(region, metres, JoinType.Miter, EndType.Polygon, 2)
export const areaOf = (region: Region): number => Clipper.areaPathsD(region)

/** The area within `reach` metres of a line. */
export const corridor = (line: Polyline, reach: number): Region =>
  Clipper.inflatePathsD([toPath(line)], reach, JoinType.Round, EndType.Round, 2, 2, 0.5)

/** The parts of lines that lie in a region. */
export function cutLines(lines: readonly Polyline[], region: Region): Point[][] {
  const clipper = new ClipperD(2)
  clipper.addOpenSubjectPaths(lines.map(toPath))
  clipper.addClipPaths(region)
  const pieces: PathsD = []
  clipper.execute(ClipType.Intersection, FillRule.NonZero, [], pieces)
  return pieces.map(toPoints)
}

export const rectRegion = ({ minX, minZ, maxX, maxZ }: Rect): Region => [
  [
    { x: minX, y: minZ },
    { x: maxX, y: minZ },
    { x: maxX, y: maxZ },
    { x: minX, y: maxZ },
  ],
]

/** The connected parts of a region, each an outline followed by its holes. */
export function partsOf(region: Region): Region[] {
  const tree = new PolyTreeD()
  Clipper.booleanOpDWithPolyTree(ClipType.Union, region, null, tree, FillRule.NonZero)
  const parts: Region[] = []
  const visit = (node: PolyTreeD) => {
    for (let i = 0; i < node.count; i++) {
      const outline = node.child(i)
      if (!outline.poly) continue
      const holes: PathD[] = []
      for (let k = 0; k < outline.count; k++) {
        const hole = outline.child(k)
        if (hole.poly) holes.push(hole.poly)
        visit(hole as PolyTreeD) // finds islands in the hole
      }
      parts.push([outline.poly, ...holes])
    }
  }
  visit(tree)
  return parts
}

/** Cuts an area into polygons without holes, for code that can't draw holes. */
export function toPolygons(region: Region): Polygon[] {
  return partsOf(region).flatMap((part): Polygon[] => {
    const [outline, hole] = part
    if (!hole) return [toPoints(outline)]
    const { left, top, right, bottom } = Clipper.getBoundsD(outline)
    const inHole = Clipper.getBoundsD(hole)
    const middle = (inHole.left + inHole.right) / 2
    return [
      { minX: left, maxX: middle },
      { minX: middle, maxX: right },
    ].flatMap((side) => toPolygons(overlap(part, rectRegion({ ...side, minZ: top, maxZ: bottom }))))
  })
}

/** Removes corners that stand out by less than `metres`. */
export const simplify = (path: PathD, metres: number): PathD => Clipper.simplifyPathD(path, metres, true)
