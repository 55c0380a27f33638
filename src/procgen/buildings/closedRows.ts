/*
 * Fills a plot with houses that touch. Where a court fits, each side of the plot is paired with
 * the same side of the court and the strip between them is split into lots; otherwise the plot is
 * sliced across. Either way each lot goes to `emitHouse`, which pushes the house and its roof
 * parts to the job's list. Draws happen lot by lot, so one more or less changes the houses after
 * it.
 */
import { pick } from '@/core/prng'
import { framePoint, inFrame, plotFrame } from '../cells/cell'
import {
  clipPolygonToRect,
  distance2D,
  insetPolygon,
  lerpPoint,
  type Polygon,
  pointInPolygon,
  polygonCentroid,
  signedArea,
} from '../geometry2d'
import type { HouseStyle } from '../ground/CityGround'
import { type BuildJob, building } from './footprints'
import { emitChimney, emitRoofClutter, emitStack } from './roofDetails'

/** Adds houses wall to wall around a plot, with a court in the middle. */
export function emitClosedRows(plot: Polygon, style: HouseStyle, job: BuildJob): void {
  const outline = signedArea(plot) > 0 ? plot : plot.toReversed()
  const court = courtOf(outline, style.depth)
  const [low, high] = style.front
  /** Adds a house, unless the plot bends and the house would stand on the street there. */
  const add = (lot: Polygon) => {
    if (pointInPolygon(polygonCentroid(lot), plot)) emitHouse(lot, style, job)
  }
  if (!court) {
    const front = Math.max(12, low + (high - low) * job.random())
    sliceAcross(outline, front).forEach(add)
    return
  }
  outline.forEach((a, i) => {
    const next = (i + 1) % outline.length
    const length = distance2D(a, outline[next])
    // A 50 m side with a drawn front of 8 m gets round(6.25) = 6 houses of 8.33 m, so no gap is
    // left over.
    const count = Math.max(1, Math.round(length / (low + (high - low) * job.random())))
    for (let k = 0; k < count; k++) {
      // Corner i of the court must belong to corner i of the outline. `from` is 0 for the street
      // and 1 for the court.
      const at = (from: number, share: number) =>
        lerpPoint([outline, court][from][i], [outline, court][from][next], share)
      // The street corners come first, so corners 1 and 2 span a wall that runs back to the court.
      // `emitHouse` hands that wall to `emitStack`.
      add([at(0, k / count), at(0, (k + 1) / count), at(1, (k + 1) / count), at(1, k / count)])
    }
  })
}

/** The court behind rows of houses that are `depth` metres deep. Null when the rows would meet. */
export function courtOf(plot: Polygon, depth: number): Polygon | null {
  const court = insetPolygon(plot, depth)
  const isRoom = court?.every((p, i) => {
    const next = (i + 1) % court.length
    const [a, b] = [plot[i], plot[next]]
    // A side of the court that runs against its plot side means the rows overlap: 20 m against 4 m
    // backwards gives -80, so there is no court.
    return (court[next].x - p.x) * (b.x - a.x) + (court[next].z - p.z) * (b.z - a.z) > 0
  })
  return court && isRoom ? court : null
}

/**
 * Cuts a plot across its longer side into equal lots about `width` metres wide. Each lot begins with its longest side.
 */
export function sliceAcross(plot: Polygon, width: number): Polygon[] {
  const frame = plotFrame(plot)
  if (!frame) return []
  const { c, hu, hv } = frame
  const [ux, uz] = hu >= hv ? [frame.ux, frame.uz] : [-frame.uz, frame.ux]
  const long = Math.max(hu, hv)
  // A plot 60 m long with a width of 14 m gives round(4.29) = 4 lots of 15 m.
  const count = Math.max(1, Math.round((2 * long) / width))
  const turned = plot.map((p) => inFrame({ c, ux, uz }, p))
  return Array.from({ length: count }, (_, i) => {
    const minX = -long + (2 * long * i) / count
    const lot = clipPolygonToRect(turned, { minX, maxX: minX + (2 * long) / count, minZ: -1e6, maxZ: 1e6 })
    // An empty slice has no sides; it stays empty through the turn below and is then dropped by
    // the filter.
    const sides = lot.map((p, k) => distance2D(p, lot[(k + 1) % lot.length]))
    const longest = sides.indexOf(Math.max(...sides))
    return [...lot.slice(longest), ...lot.slice(0, longest)].map((p) => framePoint({ c, ux, uz }, p.x, p.z))
  }).filter((lot) => lot.length > 2)
}

function emitHouse(poly: Polygon, style: HouseStyle, { random, out }: BuildJob): void {
  const frame = plotFrame(poly)
  if (!frame || Math.min(frame.hu, frame.hv) < 2.5) return
  const height = Math.max(4, style.height * (1 + style.vary * (2 * random() - 1)))
  const house = building(poly, 0, height, pick(style.facades, random), pick(style.roofs, random), random, frame.angle)
  out.push(house)
  const { ux, uz, hu, hv, angle } = frame
  const center = polygonCentroid(poly)
  const isGabled = poly.length === 4 && random() < style.gabled
  if (isGabled) {
    house.roofShape = 'gable'
    house.roofHeight = Math.min(5, 0.7 * Math.min(hu, hv))
  }
  // A style with stacks gets no chimney or clutter, even when this draw adds no stack.
  if (style.stacks) {
    if (random() < style.stacks) emitStack(out, house, poly[1], poly[2], random)
  } else if (isGabled) {
    emitChimney(out, house, center, ux, uz, 2 * hu, 2 * hv, random)
  } else {
    const roof = { center, ux, uz, hw: 0.8 * hu, hd: 0.8 * hv, y: height, seedFract: house.seedFract, angle, random }
    emitRoofClutter(out, { ...roof, tier: height > 26 ? 'mid' : 'low' })
  }
}
