import { type BuildingForcefield, createWall } from './BuildingForcefield'
import { type ForcefieldConfig, hashForcefieldConfig } from './forcefieldConfig'

export interface BakedForcefields {
  circles: BuildingForcefield[]
  buildingHeights: number[]
}

/** A file with the walls of a tile. Each wall takes 14 bytes: start, end, bottom, top and normal. */
interface WallFile {
  configHash: string
  count: number
  segmentEncoding: typeof WALLS
  /** Steps per world unit in which coordinates are stored. */
  segmentScale: number
  /** World position to which the coordinates of the walls are relative. */
  segmentOrigin: [x: number, z: number]
  segmentStride: typeof WALL_BYTES
  /** Base64. */
  segmentData: string
}

const WALLS = 'facade-segments-i16-v1'
const WALL_BYTES = 14
/** Steps per world unit. Corners are multiples of 1/20 unit, so no precision is lost. */
const SCALE = 20
const MASKED = 'occupancy8-v2'

/** Encodes the walls of a tile for its file. `center` is the tile's centre. */
export function encodeForcefields(
  walls: readonly BuildingForcefield[],
  config: ForcefieldConfig,
  center: { x: number; z: number },
): WallFile {
  const [originX, originZ] = [Math.round(center.x * SCALE) / SCALE, Math.round(center.z * SCALE) / SCALE]
  const bytes = new Uint8Array(walls.length * WALL_BYTES)
  const view = new DataView(bytes.buffer)
  walls.forEach((wall, i) => {
    const { segmentAX = 0, segmentAZ = 0, segmentBX = 0, segmentBZ = 0, segmentNX = 0, segmentNZ = 0 } = wall
    const lengths = [segmentAX - originX, segmentAZ - originZ, segmentBX - originX, segmentBZ - originZ]
    for (const [k, length] of [...lengths, wall.yMin, wall.yMax].entries()) {
      const value = Math.round(length * SCALE)
      if (Math.abs(value) > 32767) throw new Error(`A wall lies too far from its tile's middle: ${length}`)
      view.setInt16(i * WALL_BYTES + 2 * k, value, true)
    }
    if (wall.segmentTwoSided) return // the normal stays 0, which means both sides
    view.setInt8(i * WALL_BYTES + 12, Math.round(127 * segmentNX))
    view.setInt8(i * WALL_BYTES + 13, Math.round(127 * segmentNZ))
  })
  return {
    configHash: hashForcefieldConfig(config),
    count: walls.length,
    segmentEncoding: WALLS,
    segmentScale: SCALE,
    segmentOrigin: [originX, originZ],
    segmentStride: WALL_BYTES,
    segmentData: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')),
  }
}

/** Decodes a file. Returns null if it was made with other settings or if anything in it is invalid. */
export function decodeForcefields(text: string, config: ForcefieldConfig): BakedForcefields | null {
  try {
    const file: Record<string, unknown> = JSON.parse(text)
    if (file.configHash !== hashForcefieldConfig(config)) return null
    const circles = file.segmentEncoding === WALLS ? readWalls(file, config) : readColumns(file, config)
    return { circles, buildingHeights: numbers('buildingHeights' in file ? file.buildingHeights : []) }
  } catch {
    return null
  }
}

function readWalls(file: Record<string, unknown>, config: ForcefieldConfig): BuildingForcefield[] {
  const count = wholeNumber(file.count)
  const scale = finite(file.segmentScale)
  const [originX, originZ, ...more] = numbers(file.segmentOrigin)
  expect(config.facadeSegments && scale > 0 && Number.isFinite(originZ) && more.length === 0)
  expect(file.segmentStride === WALL_BYTES)
  const view = readBytes(file.segmentData, count * WALL_BYTES)
  return Array.from({ length: count }, (_, i) => {
    const at = (k: number) => view.getInt16(i * WALL_BYTES + 2 * k, true) / scale
    const [ax, az, bx, bz] = [originX + at(0), originZ + at(1), originX + at(2), originZ + at(3)]
    const [yMin, yMax] = [at(4), at(5)]
    expect((ax !== bx || az !== bz) && yMax >= yMin)
    const nx = view.getInt8(i * WALL_BYTES + 12) / 127
    const nz = view.getInt8(i * WALL_BYTES + 13) / 127
    return createWall(ax, az, bx, bz, nx, nz, yMin, yMax, config.padding)
  })
}

type Extent = Pick<BuildingForcefield, 'r' | 'halfX' | 'halfZ' | 'broadR'>

/**
 * Reads boxes and circles, which are stored as one list per property. Boxes with a mask may be stored without their
 * size, which is fixed.
 */
function readColumns(file: Record<string, unknown>, config: ForcefieldConfig): BuildingForcefield[] {
  const count = wholeNumber(file.count)
  const cols = record(file.cols)
  const column = (name: string) => numbers(cols[name], count)
  const [x, z, yMin, yMax] = ['x', 'z', 'yMin', 'yMax'].map(column)
  expect(file.maskBits !== undefined || !((config.footprintMaskResolution ?? 0) > 0))
  const masks = file.maskBits === undefined ? null : readBytes(file.maskBits, 8 * count)
  const extentOf = file.maskEncoding === MASKED ? maskedExtents(file, count, config) : plainExtents(cols, count)
  return Array.from({ length: count }, (_, i) => {
    const maskLo = masks?.getUint32(8 * i, true) ?? null
    const maskHi = masks?.getUint32(8 * i + 4, true) ?? null
    const extent = extentOf(i, Boolean(maskLo || maskHi))
    const { r, halfX, halfZ, broadR } = extent
    expect(r >= 0 && broadR >= 0 && yMax[i] >= yMin[i])
    expect((halfX === null) === (halfZ === null) && (halfX ?? 0) >= 0 && (halfZ ?? 0) >= 0)
    return { x: x[i], z: z[i], r, halfX, halfZ, broadR, yMin: yMin[i], yMax: yMax[i], maskLo, maskHi }
  })
}

function plainExtents(cols: Record<string, unknown>, count: number): (i: number) => Extent {
  const halves = (name: string) => {
    const list = cols[name]
    expect(Array.isArray(list) && list.length === count)
    return (list as unknown[]).map((value) => (value === null ? null : finite(value)))
  }
  const [r, broadR] = [numbers(cols.r, count), numbers(cols.broadR, count)]
  const [halfX, halfZ] = [halves('halfX'), halves('halfZ')]
  return (i) => ({ r: r[i], halfX: halfX[i], halfZ: halfZ[i], broadR: broadR[i] })
}

/**
 * The sizes of shapes in a file with masks. Shapes with a mask have the fixed size of a bin, all others are listed with
 * their own size.
 */
function maskedExtents(
  file: Record<string, unknown>,
  count: number,
  { largeMeshBinSize, padding }: ForcefieldConfig,
): (i: number, masked: boolean) => Extent {
  const listed = record(file.nonMasked)
  const indices = numbers(listed.indices)
  const [r, halfX, halfZ, broadR] = ['r', 'halfX', 'halfZ', 'broadR'].map((name) =>
    numbers(listed[name], indices.length),
  )
  const own = new Map(
    indices.map((at, i) => [at, { r: r[i], halfX: halfX[i], halfZ: halfZ[i], broadR: broadR[i] }] as const),
  )
  expect(own.size === indices.length && indices.every((at) => Number.isInteger(at) && at >= 0 && at < count))
  const half = largeMeshBinSize / 2 + padding
  const bin = { r: Math.SQRT2 * half, halfX: half, halfZ: half, broadR: Math.SQRT2 * half }
  return (i, masked) => {
    const extent = own.get(i)
    expect(masked !== (extent !== undefined))
    return extent ?? bin
  }
}

function expect(holds: boolean): asserts holds {
  if (!holds) throw new Error('Not a force-field file')
}

function finite(value: unknown): number {
  expect(typeof value === 'number' && Number.isFinite(value))
  return value
}

function wholeNumber(value: unknown): number {
  expect(Number.isInteger(value) && (value as number) >= 0)
  return value as number
}

function numbers(value: unknown, length?: number): number[] {
  expect(Array.isArray(value) && (length === undefined || value.length === length))
  return value.map(finite)
}

function record(value: unknown): Record<string, unknown> {
  expect(typeof value === 'object' && value !== null)
  return value as Record<string, unknown>
}

function readBytes(base64: unknown, length: number): DataView {
  expect(typeof base64 === 'string')
  const text = atob(base64)
  expect(text.length === length)
  return new DataView(Uint8Array.from(text, (char) => char.charCodeAt(0)).buffer)
}
