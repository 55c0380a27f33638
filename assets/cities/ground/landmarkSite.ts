import type { Point, Polygon } from '@/procgen/geometry2d'
import { basins } from '../landmarkShapes/basins'
import { type Outline, rectangle } from '../landmarkShapes/Sculptor'
import type { SketchLandmark } from '../landmarks'
import type { WaterBody } from './Water'

/** A landmark's place in the plan, metres, and its size. */
type Site = Point & Pick<SketchLandmark, 'width' | 'depth' | 'heading'>

/** The rectangle of land under a landmark, with a margin in metres around it. */
export const siteOf = (landmark: Site, margin: number): Polygon =>
  rectangle(0, 0, landmark.width + 2 * margin, landmark.depth + 2 * margin).map((corner) => onGround(landmark, corner))

/** The water in the basins of a landmark. */
export const waterOf = (landmark: Point & SketchLandmark): WaterBody[] =>
  (basins[landmark.key] ?? []).map(({ outline, stream }) => {
    const shore = outline.map((corner) => onGround(landmark, corner))
    if (!stream) return { polygon: shore, widths: [] }
    const line = [...shore, shore[0]]
    return { line, widths: line.map(() => stream) }
  })

/** Converts a place in the coordinates of a landmark's shape to the plan's metres. */
function onGround({ x, z, heading }: Site, [right, front]: Outline[number]): Point {
  const turn = (heading * Math.PI) / 180
  return {
    x: x - right * Math.cos(turn) + front * Math.sin(turn),
    z: z - right * Math.sin(turn) - front * Math.cos(turn),
  }
}
