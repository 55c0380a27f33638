/*
 * Places sheds on an industrial plot and then, by one more draw, at most one kind of plant beside
 * them. Sheds are drawn in the plot's frame, cut to its outline when the plot is mapped, and
 * pushed with their roof clutter. Plant parts go through the function that `partsOf` returns,
 * which tests the ground and pushes a record only if there is room. Everything draws from the same
 * random stream, so the order of draws decides the result.
 */
import type { Random } from '@/core/prng'
import { framePoint, inFrame, type PlotFrame, plotFrame } from '../cells/cell'
import { clipPolygonToRect, isConvex, type Polygon, polygonBounds, regularPolygon, signedArea } from '../geometry2d'
import { type BuildingRecord, Facade, Roof } from '../records'
import { type BuildJob, building, drawSeedFract, isInPlot, rect } from './footprints'
import { emitRoofClutter } from './roofDetails'

/** Least part of a shed that is left when it is cut along the edge of its plot. */
const LEAST_SHED = 0.5

/**
 * Adds up to three sheds to an industrial plot, and perhaps a plant such as silos or a crane. Mapped plots have any
 * shape: sheds are cut along their edges, and drawn again where too little is left.
 */
export function emitSlabs(plot: Polygon, job: BuildJob): void {
  const frame = plotFrame(plot)
  if (!frame) return
  const { random, ground, out } = job
  const { ux, uz, hu, hv, angle } = frame
  const isMapped = ground.housesAt !== undefined
  // Used for the plant only. Its parts are not cut, so on a mapped plot they must lie wholly
  // inside.
  const isFree = (poly: Polygon) => ground.isFree(poly, 'building') && (!isMapped || isInPlot(poly, plot))
  let left = 1 + Math.floor(3 * random())
  // A mapped plot gets four tries for each shed, since cutting may reject many. Elsewhere a failed
  // try costs a shed.
  for (let tries = isMapped ? 4 * left : left; left > 0 && tries > 0; tries--) {
    const length = Math.min(40 + 50 * random(), 2 * hu - 6)
    const depth = Math.min(25 + 25 * random(), 2 * hv - 6)
    if (length < 15 || depth < 12) continue
    // Keeps 2 m free at both ends: with hu = 40 and a length of 50 m the offset is at most 13, and
    // 13 + 25 = 38.
    const a = (random() - 0.5) * Math.max(0, 2 * hu - length - 4)
    const b = (random() - 0.5) * Math.max(0, 2 * hv - depth - 4)
    const center = framePoint(frame, a, b)
    const whole = rect(center, ux, uz, length / 2, depth / 2)
    const poly = isMapped ? cutShed(whole, plot, frame) : whole
    if (!poly || !ground.isFree(poly, 'building')) continue
    left--
    const height = 8 + 8 * random()
    const materialIndex = random() < 0.35 ? Facade.plaster : Facade.any
    const roofIndex = random() < 0.4 ? Roof.metal : Roof.any
    const shed = building(poly, 0, height, materialIndex, roofIndex, random, angle)
    out.push(shed)
    // The clutter is laid out for the whole rectangle, but the shed may have been cut. It is
    // collected apart and kept only if every part lies on the shed, so nothing hangs over the
    // edge.
    const clutter: BuildingRecord[] = []
    emitRoofClutter(clutter, {
      center,
      ux,
      uz,
      hw: length / 2,
      hd: depth / 2,
      y: height,
      seedFract: shed.seedFract,
      angle,
      random,
      tier: 'low',
    })
    if (clutter.every((part) => isInPlot(part.poly, poly))) out.push(...clutter)
  }
  // Runs even when no shed was placed.
  emitIndustrialPlant(frame, job, isFree)
}

/** The part of a shed that lies in its plot. Null when it is too small, or has a corner that turns inwards. */
function cutShed(shed: Polygon, plot: Polygon, frame: PlotFrame): Polygon | null {
  // In the frame's axes the shed is an upright rectangle, so clipping the plot to the shed's
  // bounds gives the area they share.
  const [area, outline] = [shed, plot].map((poly) => poly.map((p) => inFrame(frame, p)))
  const rest = clipPolygonToRect(outline, polygonBounds(area))
  // The areas are compared without sign because the corners may turn either way. A shed of 60 by
  // 30 m must keep more than 900 m².
  const isLarge = Math.abs(signedArea(rest)) > LEAST_SHED * Math.abs(signedArea(shed))
  return isLarge && isConvex(rest) ? rest.map((p) => framePoint(frame, p.x, p.z)) : null
}

/** Adds one part of a plant. Returns false when there is no room for it. */
export type AddPart = (
  poly: Polygon,
  yBottom: number,
  yTop: number,
  materialIndex: Facade,
  roofIndex: Roof,
  seedFract: number,
  isRoofFeature?: boolean,
) => boolean

/**
 * Returns a function that adds parts to the job's list, all with the same angle. A caller can pass
 * a stricter `isFree`, as `emitSlabs` does through `emitIndustrialPlant` to keep parts inside a
 * mapped plot.
 */
export function partsOf(
  { ground, out }: BuildJob,
  angle: number,
  isFree = (poly: Polygon) => ground.isFree(poly, 'building'),
): AddPart {
  return (poly, yBottom, yTop, materialIndex, roofIndex, seedFract, isRoofFeature = false) => {
    if (!isFree(poly)) return false
    // A part has one storey, at least 4 m high in the record even if the part is lower: 2.4 m
    // gives 4, and 7.5 m gives 7.5.
    const floorHeight = Math.max(4, yTop - yBottom)
    const record = { poly, yBottom, yTop, materialIndex, roofIndex, angle, seedFract, levelCount: 1, floorHeight }
    out.push(isRoofFeature ? { ...record, roofFeature: true } : record)
    return true
  }
}

/** Adds silos, tanks, a chimney, containers or a crane to an industrial plot. Some plots get none of them. */
function emitIndustrialPlant(frame: PlotFrame, job: BuildJob, isFree: (poly: Polygon) => boolean): void {
  const { random, ground } = job
  const { c, hu, hv, angle } = frame
  const seedFract = drawSeedFract(random)
  const addPart = partsOf(job, angle, isFree)
  const add: AddMetal = (poly, yBottom, yTop, materialIndex = Facade.metal) =>
    addPart(poly, yBottom, yTop, materialIndex, Roof.metal, seedFract)

  // A plot too small for its kind falls through to the next test that passes. A draw of 0.1 with
  // hu = 30 and hv = 12 fails for silos and tanks and gives a smokestack. From 0.86 up nothing is
  // added.
  const kind = random()
  if (kind < 0.24 && hu > 26 && hv > 14) addSilos(frame, random, add)
  else if (kind < 0.44 && hu > 20 && hv > 20) addTanks(frame, random, add)
  else if (kind < 0.58) addSmokestack(frame, random, add)
  else if (kind < 0.76 && hu > 18 && hv > 12) addContainers(frame, random, add)
  else if (kind < 0.86 && hu > 22) {
    const fromWater = ground.waterSignedDist(c.x, c.z)
    if (fromWater > 0 && fromWater < 150) addCrane(frame, random, add, fromWater)
  }
}

/**
 * Adds a plant part with a metal roof and the plant's shared seed. The walls are metal unless a
 * facade is given.
 */
type AddMetal = (poly: Polygon, yBottom: number, yTop: number, materialIndex?: Facade) => boolean

/**
 * Adds a row of 2 to 5 equal silos, 1.5 m apart. A silo without room is left out and the others
 * keep their places.
 */
function addSilos(frame: PlotFrame, random: Random, add: AddMetal): void {
  const { hu, hv, angle } = frame
  const radius = 3.4 + 2.2 * random()
  const count = 2 + Math.floor(4 * random())
  const height = 16 + 14 * random()
  const pitch = 2 * radius + 1.5
  const span = (count - 1) * pitch
  // Shifts the row by up to a quarter of the free length: with hu = 40 and a span of 19 m, 53 m
  // are free and the shift is at most 13.25 m.
  const u = -span / 2 + (random() - 0.5) * Math.max(0, 2 * hu - span - 8) * 0.5
  const v = (random() - 0.5) * Math.max(0, 2 * hv - 2 * radius - 8)
  for (let i = 0; i < count; i++) {
    add(regularPolygon(framePoint(frame, u + i * pitch, v), radius, 10, angle), 0, height, Facade.concrete)
  }
}

function addTanks(frame: PlotFrame, random: Random, add: AddMetal): void {
  const { hu, hv, angle } = frame
  for (let left = 1 + Math.floor(3 * random()); left > 0; left--) {
    const radius = 7 + 6 * random()
    // Ends the loop at the first tank that is too big. Past this test both ranges below are at
    // least 4 m, so they need no lower limit.
    if (hu < radius + 6 || hv < radius + 6) return
    const a = (random() - 0.5) * (2 * hu - 2 * radius - 8)
    const b = (random() - 0.5) * (2 * hv - 2 * radius - 8)
    add(regularPolygon(framePoint(frame, a, b), radius, 12, angle), 0, 8 + 7 * random())
  }
}

function addSmokestack(frame: PlotFrame, random: Random, add: AddMetal): void {
  const { hu, hv, angle } = frame
  const radius = 2.8 + 1.8 * random()
  const height = 34 + 30 * random()
  const a = (random() - 0.5) * Math.max(0, 2 * hu - 2 * radius - 10)
  const b = (random() - 0.5) * Math.max(0, 2 * hv - 2 * radius - 10)
  const centre = framePoint(frame, a, b)
  // The wide lower part takes 45 to 60 % of the height, so 22.5 to 30 m of a 50 m stack.
  const shoulder = height * (0.45 + 0.15 * random())
  const materialIndex = random() < 0.5 ? Facade.brick : Facade.concrete
  const stands = add(regularPolygon(centre, radius, 10, angle), 0, shoulder, materialIndex)
  // The narrow top is tried only when the lower part stands; otherwise it would float.
  if (stands) add(regularPolygon(centre, 0.72 * radius, 10, angle), shoulder, height, materialIndex)
}

function addContainers(frame: PlotFrame, random: Random, add: AddMetal): void {
  const { ux, uz, hu, hv } = frame
  const rows = 1 + Math.floor(2 * random())
  const perRow = 2 + Math.floor(3 * random())
  const v = (random() - 0.5) * Math.max(0, 2 * hv - rows * 3.4 - 8)
  const u = (random() - 0.5) * Math.max(0, 2 * hu - 12 - 8)
  for (let row = 0; row < rows; row++) {
    const layers = 1 + Math.floor(2 * random())
    for (let i = 0; i < perRow; i++) {
      const poly = rect(framePoint(frame, u, v + 3.4 * row + 3.1 * i), ux, uz, 6, 1.3)
      // Stacked containers share a footprint: the first spans 0 to 2.7 m and the second 2.7 to 5.4
      // m.
      for (let layer = 0; layer < layers; layer++) add(poly, 2.7 * layer, 2.7 * (layer + 1))
    }
  }
}

/** Adds a crane: two legs, a beam and a boom. The boom changes sides when the water is less than 80 m away. */
function addCrane(frame: PlotFrame, random: Random, add: AddMetal, fromWater: number): void {
  const { c, ux, uz, hu } = frame
  const span = Math.min(1.4 * hu, 26 + 14 * random())
  const legs = 26 + 16 * random()
  add(rect(framePoint(frame, -span / 2, 0), ux, uz, 1.1, 1.1), 0, legs)
  add(rect(framePoint(frame, span / 2, 0), ux, uz, 1.1, 1.1), 0, legs)
  // Reaches 1.1 m past the leg centres, flush with their outer faces.
  add(rect(c, ux, uz, span / 2 + 1.1, 1.3), legs, legs + 2.6)
  const boom = span * (0.7 + 0.4 * random())
  const side = fromWater < 80 ? 1 : -1
  // The boom lies on top of the beam, and runs from the crane's middle to one side only.
  add(rect(framePoint(frame, 0, (side * boom) / 2), ux, uz, 1.3, boom / 2), legs + 2.6, legs + 4.4)
}
