import type { Vec3 } from '@/core/cities/values'

/** The parts of a quantized TopoJSON topology that are read here. */
export interface Topology {
  transform: { scale: number[]; translate: number[] }
  /** Points of each arc. The first one is a position, each other one is the step from the point before it. */
  arcs: number[][][]
  objects: { land: Geometry | { type: 'GeometryCollection'; geometries: Geometry[] } }
}

type Ring = number[] // Indices of arcs. ~i is arc i backwards.

type Geometry = { type: 'Polygon'; arcs: Ring[] } | { type: 'MultiPolygon'; arcs: Ring[][] }

/** Converts coordinates to a point on a sphere. The north pole is on +y, latitude 0 and longitude 0 on +x. */
export function latLonToVector3(latitude: number, longitude: number, radius = 1): Vec3 {
  const phi = ((90 - latitude) * Math.PI) / 180
  const theta = ((longitude + 180) * Math.PI) / 180
  return {
    x: -radius * Math.sin(phi) * Math.cos(theta),
    y: radius * Math.cos(phi),
    z: radius * Math.sin(phi) * Math.sin(theta),
  }
}

/** Converts the coastlines to line segments on a sphere: x, y and z of both ends, one segment after the other. */
export function landSegments({ transform, arcs, objects: { land } }: Topology, radius: number): Float32Array {
  const [scaleX, scaleY] = transform.scale
  const [left, bottom] = transform.translate
  const lines = arcs.map((steps) => {
    let x = 0
    let y = 0
    return steps.map(([dx, dy]) => {
      x += dx
      y += dy
      return latLonToVector3(y * scaleY + bottom, x * scaleX + left, radius)
    })
  })

  const segments: number[] = []
  for (const geometry of land.type === 'GeometryCollection' ? land.geometries : [land]) {
    for (const ring of ringsOf(geometry)) {
      const points = ring.flatMap((arc) => (arc < 0 ? lines[~arc].toReversed() : lines[arc]))
      for (let i = 1; i < points.length; i++) {
        const from = points[i - 1]
        const to = points[i]
        segments.push(from.x, from.y, from.z, to.x, to.y, to.z)
      }
    }
  }
  return new Float32Array(segments)
}

function ringsOf(geometry: Geometry): Ring[] {
  if (geometry.type === 'Polygon') return geometry.arcs
  return geometry.type === 'MultiPolygon' ? geometry.arcs.flat() : []
}
