/**
 * Where the player has flown in the current city, and how far. The path keeps one point per cell of a grid, whose cells
 * grow when the path becomes too long. One world unit is one metre.
 */

interface GroundPoint {
  x: number
  z: number
}

/** The path in a saved game: the cell size, and the points as x, z, x, z … in whole metres. */
export interface FlightRecord {
  cell: number
  pts: number[]
}

export const FLIGHT_CELL_SIZE = 25
export const FLIGHT_MAX_POINTS = 50_000
const FLIGHT_CELL_GROWTH = 1.5
const FLIGHT_MAX_COMPACTION_PASSES = 16
const FLIGHT_RESTORE_FACTOR = 4
const FLIGHT_MAX_COUNTED_STEP = 400 // a longer step is a jump, not a flight
const FLIGHT_PATH_GAP_CELLS = 2.5

let points: GroundPoint[] = []
/** The points in the format of saved games. It is kept up to date, since games are saved every few seconds. */
let written: number[] = []
let occupied = new Set<string>()
let cellSize = FLIGHT_CELL_SIZE
let maxPoints = FLIGHT_MAX_POINTS
let historyCity: string | null = null

let travelDistance = 0
const previous = { city: null as string | null, x: 0, z: 0 }
const lastCell = { x: Number.NaN, z: Number.NaN }

/** Call in every frame: adds the step to the distance, and the point to the path if its cell is new. */
export function addFlightPoint(x: number, z: number, city: string): void {
  if (!Number.isFinite(x) || !Number.isFinite(z)) return
  if (previous.city === city) {
    const step = Math.hypot(x - previous.x, z - previous.z)
    if (step < FLIGHT_MAX_COUNTED_STEP) travelDistance += step
  }
  previous.city = city
  previous.x = x
  previous.z = z
  if (city !== historyCity) clearFlightHistory(city)

  const cellX = Math.floor(x / cellSize)
  const cellZ = Math.floor(z / cellSize)
  if (cellX === lastCell.x && cellZ === lastCell.z) return
  lastCell.x = cellX
  lastCell.z = cellZ
  keepPoint({ x, z })
}

/** The path in the order of flight. Don't keep the list: it is replaced when the path becomes too long. */
export const getFlightPoints = (): readonly GroundPoint[] => points

export const getFlightCellSize = (): number => cellSize

export const getTravelDistance = (): number => travelDistance

export function setTravelDistance(metres: number): void {
  travelDistance = isPositive(metres) ? metres : 0
  previous.city = null
}

export const resetTravelDistance = (): void => setTravelDistance(0)

/** Starts an empty path for `city`. The distance isn't reset. */
export function clearFlightHistory(city: string | null = null): void {
  historyCity = city
  cellSize = FLIGHT_CELL_SIZE
  setPoints([])
}

/** Clears path and distance, for another flight. */
export function forgetFlight(): void {
  clearFlightHistory()
  resetTravelDistance()
}

export function setFlightHistoryMaxPoints(limit: number): void {
  const next = isPositive(limit) ? Math.max(2, Math.floor(limit)) : FLIGHT_MAX_POINTS
  if (next === maxPoints) return
  maxPoints = next
  compactFlightHistory()
}

/** Length of the kept path without its gaps, in metres. */
export function flightPathLength(): number {
  const gap = FLIGHT_PATH_GAP_CELLS * cellSize
  let length = 0
  for (let i = 1; i < points.length; i++) {
    const segment = Math.hypot(points[i].x - points[i - 1].x, points[i].z - points[i - 1].z)
    if (segment <= gap) length += segment
  }
  return length
}

/** Formats a distance: "850 m", "12.3 km", "150 km"; null below 100 m. */
export function formatFlightDistance(metres: number): string | null {
  if (!(metres >= 100)) return null
  if (metres < 1000) return `${Math.round(metres)} m`
  const km = metres / 1000
  return `${km < 100 ? km.toFixed(1) : Math.round(km)} km`
}

export function serializeFlightHistory(city: string): FlightRecord | null {
  if (city !== historyCity || !points.length) return null
  return { cell: cellSize, pts: written.slice() }
}

/** Restores the path of a saved game, which may be damaged or longer than this device keeps. */
export function restoreFlightHistory(city: string, record: Partial<FlightRecord> | null): void {
  clearFlightHistory(city)
  if (!Array.isArray(record?.pts)) return
  const { cell, pts } = record
  if (isPositive(cell)) cellSize = Math.max(1, Math.round(cell))
  const pairs = Math.min(Math.floor(pts.length / 2), maxPoints * FLIGHT_RESTORE_FACTOR)
  for (let i = 0; i < pairs; i++) {
    const point = { x: pts[2 * i], z: pts[2 * i + 1] }
    if (Number.isFinite(point.x) && Number.isFinite(point.z)) keepPoint(point)
  }
}

function keepPoint(point: GroundPoint): void {
  const cell = cellOf(point)
  if (occupied.has(cell)) return
  occupied.add(cell)
  points.push(point)
  write(point)
  if (points.length > maxPoints) compactFlightHistory()
}

/** Enlarges the cells until the path is short enough. If that doesn't help, drops points evenly, but not the ends. */
function compactFlightHistory(): void {
  for (let pass = 1; points.length > maxPoints && pass <= FLIGHT_MAX_COMPACTION_PASSES; pass++) {
    const before = points.length
    cellSize = Math.max(cellSize + 1, Math.ceil(cellSize * FLIGHT_CELL_GROWTH))
    setPoints(points)
    if (points.length === before && pass >= 2) break
  }
  if (points.length <= maxPoints) return
  const stride = (points.length - 1) / (maxPoints - 1)
  setPoints(Array.from({ length: maxPoints }, (_, i) => points[Math.round(i * stride)]))
}

/** Replaces the path, keeping the first point of each cell. */
function setPoints(path: GroundPoint[]): void {
  occupied = new Set()
  points = path.filter((point) => {
    const cell = cellOf(point)
    return !occupied.has(cell) && occupied.add(cell)
  })
  written = []
  for (const point of points) write(point)
  lastCell.x = Number.NaN // the cells may have another size now
}

/** Adds a point in the format of saved games. `|| 0` avoids -0, with which the whole array would be slow to copy. */
function write({ x, z }: GroundPoint): void {
  written.push(Math.round(x) || 0, Math.round(z) || 0)
}

const cellOf = ({ x, z }: GroundPoint): string => `${Math.floor(x / cellSize)},${Math.floor(z / cellSize)}`

const isPositive = (value: unknown): value is number => Number.isFinite(value) && (value as number) > 0
