interface GroundPoint {
  x: number
  z: number
}

/** The flown path as an SVG drawing in metres, with the north up. */
export interface RouteTrace {
  d: string
  viewBox: string
  start: { x: number; y: number }
  end: { x: number; y: number }
  markerR: number
}

const ROUTE_MAX_POINTS = 1500
/** Longest distance between two neighbouring points that are connected by a line, in cells of the flight history. */
const GAP_CELLS = 2.5

/** Draws the flown path. Null if the flight was too short to draw. */
export function traceRoute(points: readonly GroundPoint[], cellSize: number): RouteTrace | null {
  const step = Math.ceil(points.length / ROUTE_MAX_POINTS)
  const kept = points.filter((_, i) => i % step === 0 || i === points.length - 1)
  const [xs, zs] = [kept.map(({ x }) => x), kept.map(({ z }) => z)]
  const [left, top] = [Math.min(...xs), Math.min(...zs)]
  const [width, height] = [Math.max(...xs) - left, Math.max(...zs) - top]
  const extent = Math.max(width, height)
  if (!(extent >= 2 * cellSize)) return null

  const place = ({ x, z }: GroundPoint) => ({ x: round(x - left, 1), y: round(z - top, 1) })
  const gap = GAP_CELLS * cellSize * step
  const d = kept.map((point, i) => {
    const last = kept[i - 1]
    const isGap = !last || Math.hypot(point.x - last.x, point.z - last.z) > gap
    const { x, y } = place(point)
    return `${isGap ? 'M' : 'L'}${x},${y}`
  })
  const margin = round(0.08 * extent, 1)
  return {
    d: d.join(''),
    viewBox: [-margin, -margin, width + 2 * margin, height + 2 * margin].join(' '),
    start: place(kept[0]),
    end: place(kept[kept.length - 1]),
    markerR: round(0.028 * extent, 2),
  }
}

const round = (value: number, digits: number): number => Number(value.toFixed(digits))
