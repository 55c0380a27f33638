/*
 * Fits towers into a plot and appends them to `job.out` as stacks of building records. Size, place
 * and height are drawn first, and nothing is added until the footprint proves free and inside the
 * plot, so `emitLots` can tell a failed try by the unchanged length of `out`. Then come an
 * optional podium, up to three tiers and perhaps a crown, with `y` holding the top reached so far.
 * All chance comes from `job.random`, so an added or moved draw changes everything after it.
 */
import type { Random } from '@/core/prng'
import { framePoint, type PlotFrame, plotFrame, type RealizedCell } from '../cells/cell'
import type { Point, Polygon } from '../geometry2d'
import { type BuildingRecord, Facade, Roof } from '../records'
import { type BuildJob, chamferedRect, drawSeedFract, isInPlot, rect } from './footprints'
import { emitRoofClutter, parapetFor } from './roofDetails'

/** Adds one tower to a plot, or two to a large one. `scale` is below 1 outside downtown, where towers are lower. */
export function emitTowers(plot: Polygon, cell: RealizedCell, scale: number, job: BuildJob): void {
  const frame = plotFrame(plot)
  if (!frame) return
  const hasRoomForTwo = scale > 0.9 && Math.min(frame.hu, frame.hv) > 38
  const count = hasRoomForTwo && job.random() < 0.24 ? 2 : 1
  for (let i = 0; i < count; i++) emitTower(plot, frame, cell, scale, job)
}

function emitTower(plot: Polygon, frame: PlotFrame, cell: RealizedCell, scale: number, job: BuildJob): void {
  const { ground, random, out } = job
  const { c, ux, uz, hu, hv, angle } = frame

  const aspect = 0.45 + 1.75 * random()
  // In a box 50 m long the width is at most 43 m. The offset `a` then has 2 m of play, which
  // leaves at least 2.5 m free at either end.
  const width = Math.min((24 + 32 * random()) * Math.sqrt(aspect), 2 * hu - 7)
  const depth = Math.min((24 + 32 * random()) / Math.sqrt(aspect), 2 * hv - 7)
  if (width < 13 || depth < 13) return
  const a = (random() - 0.5) * Math.max(0, 2 * hu - width - 5)
  const b = (random() - 0.5) * Math.max(0, 2 * hv - depth - 5)
  const centre = framePoint(frame, a, b)

  const lively = 0.72 + 0.58 * ground.densityAt(c.x, c.z)
  // The exponent favours low towers: a draw of 0.5 gives about 95 m before the factors, where an
  // even spread would give 109.5 m.
  const drawn = (42 + 135 * random() ** 1.35) * lively * (0.86 + 0.14 * scale) * cell.heightMul
  const height = ground.heightAt(centre.x, centre.z, Math.max(34, Math.min(210, drawn)))
  const materialIndex = towerFacade(random())
  const roofIndex = random() < 0.44 ? Roof.concrete : random() < 0.35 ? Roof.metal : Roof.tar
  const seedFract = drawSeedFract(random)
  const isChamfered = random() < 0.24
  // The tiers and the crown share one choice of shape, but the size of the cut corners is drawn
  // anew at each call.
  const footprint = (at: Point, w: number, d: number) =>
    isChamfered ? chamferedRect(at, ux, uz, w / 2, d / 2, 3 + 4 * random()) : rect(at, ux, uz, w / 2, d / 2)
  const base = footprint(centre, width, depth)
  if (!ground.isFree(base, 'building') || !isInPlot(base, plot)) return

  const floorHeight = 3.05 + 0.45 * random()
  // Worked out from the full height and given to each tier alike. The cap applies early: 120 m
  // with floors of 3.5 m would be 34 levels, but gets 19.
  const levelCount = Math.max(1, Math.min(19, Math.round(height / floorHeight)))
  const clutter = (center: Point, w: number, d: number, y: number) =>
    emitRoofClutter(out, { center, ux, uz, hw: w / 2, hd: d / 2, y, seedFract, angle, random, tier: 'tower' })

  let y = 0
  if (random() < 0.72) {
    const top = 9 + 12 * random()
    const podiumWidth = Math.min(2 * hu - 4, width * (1.12 + 0.18 * random()))
    const podiumDepth = Math.min(2 * hv - 4, depth * (1.12 + 0.18 * random()))
    const podium = rect(centre, ux, uz, podiumWidth / 2, podiumDepth / 2)
    // A podium that doesn't fit is left out, and `y` stays 0 so that the tiers start at the
    // ground.
    if (isInPlot(podium, plot)) {
      out.push({
        poly: podium,
        yBottom: 0,
        yTop: top,
        materialIndex: materialIndex === Facade.glass ? Facade.concrete : materialIndex,
        roofIndex: Roof.concrete,
        angle,
        seedFract,
        levelCount: Math.max(2, Math.round(top / 3.6)),
        floorHeight: 3.6,
        parapet: random() < 0.5 ? 0.9 + 0.5 * random() : 0,
      })
      y = top
    }
  }

  // One draw sets the number of tiers and also their look: from 0.45 to 0.78 upper tiers shift
  // sideways, above 0.78 they shrink more.
  const style = random()
  const tiers = style < 0.22 ? 1 : style < 0.78 ? 2 + Math.floor(2 * random()) : 3
  let w = width
  let d = depth
  let at = centre
  let last: BuildingRecord | null = null
  for (let tier = 0; tier < tiers; tier++) {
    const remaining = height - y
    if (remaining < 6) break
    // The divisor keeps lower tiers short. For the first of three, 100 m are divided by 2.55,
    // which gives 15 to 22 m.
    const yTop =
      tier === tiers - 1 ? height : y + (remaining * (0.38 + 0.18 * random())) / Math.max(1, tiers - tier - 0.45)
    if (tier > 0) {
      const shrink = style > 0.78 ? 0.72 + 0.08 * random() : 0.78 + 0.13 * random()
      w *= shrink
      d *= shrink
      if (style >= 0.45 && style < 0.78) at = shiftTier(at, ux, uz, Math.min(7, 0.18 * Math.min(w, d)), random)
    }
    if (w < 7 || d < 7) break
    const poly = footprint(at, w, d)
    last = { poly, yBottom: y, yTop, materialIndex, roofIndex, angle, seedFract, levelCount, floorHeight }
    out.push(last)
    y = yTop
  }

  if (height > 150 && random() < 0.14) {
    const crownWidth = Math.max(8, w * (0.54 + 0.16 * random()))
    const crownDepth = Math.max(8, d * (0.54 + 0.16 * random()))
    const crownHeight = 3 + 4 * random()
    out.push({
      poly: footprint(at, crownWidth, crownDepth),
      yBottom: height,
      yTop: height + crownHeight,
      materialIndex: random() < 0.5 ? Facade.plaster : Facade.concrete,
      roofIndex: Roof.metal,
      angle,
      seedFract,
      levelCount: 1,
      floorHeight: crownHeight,
      structureRole: 'mechanical-crown',
    })
    clutter(at, crownWidth, crownDepth, height + crownHeight)
  } else {
    // `last` is already in `out`, so this sets the parapet on the record that was pushed.
    if (last) last.parapet = parapetFor(random, height, Math.min(w, d))
    clutter(at, w, d, height)
  }
}

function towerFacade(chance: number): Facade {
  if (chance < 0.42) return Facade.glass
  if (chance < 0.64) return Facade.concrete
  return chance < 0.75 ? Facade.plaster : Facade.any
}

const shiftTier = (at: Point, ux: number, uz: number, reach: number, random: Random): Point => ({
  x: at.x + ux * (random() - 0.5) * reach - uz * (random() - 0.5) * reach,
  z: at.z + uz * (random() - 0.5) * reach + ux * (random() - 0.5) * reach,
})
