import type { Box } from '../mapFrame'
import type { MapLabel } from './mapLabels'

/** How one kind of label is written. Sizes are in map pixels, so names grow with the map. */
interface LabelStyle {
  readonly fontSize: number
  readonly weight: number
  /** Zooms at which names of each tier begin to appear, and are fully there. */
  readonly appears: readonly (readonly [from: number, to: number])[]
  /** Free space beside a name of each tier, and above and below it. */
  readonly clearance: readonly (readonly [x: number, y: number])[]
}

export const AREA_STYLE: LabelStyle = {
  fontSize: 6.8,
  weight: 700,
  appears: [
    [0.5, 0.8],
    [0.8, 1.2],
    [1.2, 1.8],
  ],
  clearance: [
    [11, 7],
    [11, 7],
    [11, 7],
  ],
}

export const STREET_STYLE: LabelStyle = {
  fontSize: 3,
  weight: 600,
  appears: [
    [2.8, 3.1],
    [3.45, 3.75],
  ],
  clearance: [
    [2.8, 1.8],
    [3.4, 2.2],
  ],
}

export interface PickedLabel {
  readonly label: MapLabel
  readonly alpha: number
  readonly box: Box
}

/** Measures the width of a name, in map pixels. */
export type MeasureText = (name: string, style: LabelStyle) => number

const alphaOf = ({ appears }: LabelStyle, tier: number, zoom: number): number => {
  const [from, to] = appears[tier - 1]
  return Math.max(0, Math.min(1, (zoom - from) / (to - from)))
}

/** Picks the names that have room at this zoom, the important ones first. None of them covers a box in `taken`. */
export function pickVisibleLabels(
  labels: readonly MapLabel[],
  style: LabelStyle,
  zoom: number,
  measure: MeasureText,
  taken: readonly Box[] = [],
): PickedLabel[] {
  const picked: PickedLabel[] = []
  for (const label of labels) {
    const alpha = alphaOf(style, label.tier, zoom)
    if (alpha === 0) continue
    const box = boxAround(label, measure(label.name, style), style)
    if (taken.some((other) => intersects(box, other)) || picked.some((other) => intersects(box, other.box))) continue
    picked.push({ label, alpha, box })
  }
  return picked
}

function boxAround({ mapX, mapY, angleRad, tier }: MapLabel, width: number, { fontSize, clearance }: LabelStyle): Box {
  const [x, y] = clearance[tier - 1]
  const [w, h] = [width / 2 + x, fontSize / 2 + y]
  const [cos, sin] = [Math.abs(Math.cos(angleRad)), Math.abs(Math.sin(angleRad))]
  const halfW = w * cos + h * sin
  const halfH = w * sin + h * cos
  return { minX: mapX - halfW, maxX: mapX + halfW, minY: mapY - halfH, maxY: mapY + halfH }
}

/** Whether two boxes overlap. Boxes that only touch don't. */
export const intersects = (a: Box, b: Box): boolean =>
  a.minX < b.maxX && a.maxX > b.minX && a.minY < b.maxY && a.maxY > b.minY

/**
 * The middle part of a box around an area's name. Street names keep clear of it, but may cover the margin around it.
 */
export function innerBox({ minX, maxX, minY, maxY }: Box): Box {
  const [x, y] = [(minX + maxX) / 2, (minY + maxY) / 2]
  const halfW = Math.max(3, 0.4 * (maxX - minX))
  const halfH = Math.max(2.2, 0.4 * (maxY - minY))
  return { minX: x - halfW, maxX: x + halfW, minY: y - halfH, maxY: y + halfH }
}
