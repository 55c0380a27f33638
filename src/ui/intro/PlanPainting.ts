import { easeInOutCubic } from '@/core/maths'
import { mulberry32 } from '@/core/prng'
import { type Polyline, polylineLength } from '@/procgen/geometry2d'
import { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import { fillPolygons, strokePolyline } from '@/procgen/previews/drawMaps'
import type { PreviewFeatures } from '@/procgen/tiles/planViews'
import { type MapGrid, pickAt, slowingTimes, type Timed } from './cellRoulette'

const INTRO_OVERVIEW_PALETTE = {
  ground: '#ececec',
  water: '#a0afbe',
  park: '#91a688',
  road: '#f5f5f5',
  arterial: '#d9d9d9',
} as const

/** When the map of the city appears. All times here are in seconds since the slab appeared. */
const PROC_REVEAL_TIME = 1.4
/** Longer side of the canvas, in pixels. */
const CANVAS_SIZE = 2048
/** Milliseconds into a frame after which no further strip is begun. */
const BUDGET = 5

/** A strip of the city from north to south. */
interface Band extends Timed {
  time: number
  readonly minX: number
  readonly maxX: number
  /** Duration of the fade-in, in seconds. */
  readonly fade: number
  alpha: number
  /** Parks and streets of the strip. Kept only while it fades in. */
  features: PreviewFeatures | null
}

/** A main road, drawn from one end to the other. */
interface Arterial {
  readonly points: Polyline
  readonly width: number
  readonly length: number
  start: number
  /** Duration of the drawing, in seconds. */
  readonly dur: number
}

/** Paints the map of a generated city while the player watches: ground and water, parks and streets, main roads. */
export class PlanPainting {
  readonly canvas = document.createElement('canvas')
  readonly #context = this.canvas.getContext('2d')
  readonly #bands: readonly Band[]
  readonly #arterials: readonly Arterial[]
  readonly #dimPicks: readonly (MapGrid & Timed)[]
  /** Metres for each pixel. */
  readonly #pixel: number
  #isComplete = false

  constructor(readonly plan: ProceduralCityPlan) {
    const { seed, worldW, worldH } = plan
    this.#pixel = Math.max(worldW, worldH) / CANVAS_SIZE
    this.canvas.width = Math.max(1, Math.round(worldW / this.#pixel))
    this.canvas.height = Math.max(1, Math.round(worldH / this.#pixel))
    const random = mulberry32(0x5bf03635 ^ seed)
    this.#bands = planBands(plan, random)
    this.#arterials = plan.getRoadPolylines(0, 0, worldW, worldH).map(({ width, points }, i) => ({
      points,
      width,
      length: polylineLength(points),
      start: PROC_REVEAL_TIME + 0.4 + ((0.618 * i) % 1),
      dur: 0.42 + 0.36 * random(),
    }))
    this.#dimPicks = pickSizes(mulberry32(Date.now() ^ Math.imul(seed, 2654435761)))
    this.#paintGround()
  }

  /** Size of the slab before the city appears: it tries those of random cities. Undefined from then on. */
  trialSize(time: number): MapGrid | undefined {
    return time < PROC_REVEAL_TIME ? pickAt(this.#dimPicks, time) : undefined
  }

  /** Opacity of the map, which fades in on the white slab. */
  opacity(time: number): number {
    return Math.min(1, Math.max(0, (time - PROC_REVEAL_TIME - 0.1) / 0.35))
  }

  /**
   * Paints all that is due at this time. Strips are painted once, main roads in every call, because they lie on top.
   */
  paint(time: number): void {
    const context = this.#context
    if (!context || this.#isComplete) return
    const end = performance.now() + BUDGET
    this.#isComplete = true
    for (const band of this.#bands) {
      const isDue = band.time <= time && (band.features || performance.now() < end)
      if (band.alpha < 1 && isDue) this.#paintBand(context, band, time)
      this.#isComplete &&= band.alpha === 1
    }
    context.strokeStyle = INTRO_OVERVIEW_PALETTE.arterial
    for (const { points, width, length, start, dur } of this.#arterials) {
      const share = easeInOutCubic(Math.min(1, Math.max(0, (time - start) / dur)))
      this.#isComplete &&= share === 1
      if (share === 0) continue
      context.lineWidth = Math.max(1.4 * width, 2.2 * this.#pixel)
      context.setLineDash(share < 1 ? [share * length, length] : [])
      strokePolyline(context, points)
    }
    context.setLineDash([])
  }

  /** Makes all that is missing due at this time, when the zoom begins. */
  hurry(time: number): void {
    for (const band of this.#bands) band.time = Math.min(band.time, time)
    for (const road of this.#arterials) road.start = Math.min(road.start, time)
  }

  #paintGround(): void {
    const { plan } = this
    const context = this.#context
    if (!context) return
    context.scale(1 / this.#pixel, 1 / this.#pixel)
    context.lineCap = context.lineJoin = 'round'
    context.fillStyle = INTRO_OVERVIEW_PALETTE.ground
    context.fillRect(0, 0, plan.worldW, plan.worldH)
    fillPolygons(context, INTRO_OVERVIEW_PALETTE.water, plan.getWaterPolys(0, 0, plan.worldW, plan.worldH))
  }

  #paintBand(context: CanvasRenderingContext2D, band: Band, time: number): void {
    band.features ??= this.plan.getPreviewFeatures(band.minX, -100, band.maxX, this.plan.worldH + 100)
    const { parks, streets } = band.features
    const alpha = Math.min(1, (time - band.time) / band.fade)
    // The strip is painted over its earlier, fainter passes. With this opacity they add up to `alpha`.
    context.globalAlpha = (alpha - band.alpha) / (1 - band.alpha)
    fillPolygons(context, INTRO_OVERVIEW_PALETTE.park, parks)
    context.strokeStyle = INTRO_OVERVIEW_PALETTE.road
    for (const { type, points } of streets) {
      context.lineWidth = Math.max(type === 'service' ? 6 : 8.5, 1.4 * this.#pixel)
      strokePolyline(context, points)
    }
    context.globalAlpha = 1
    band.alpha = alpha
    if (alpha === 1) band.features = null
  }
}

/** Divides the city into strips that appear from west to east, in the same way for the same seed. */
function planBands({ tilesX, worldW }: ProceduralCityPlan, random: () => number): Band[] {
  const count = Math.min(40, Math.max(12, 2 * tilesX))
  return Array.from({ length: count }, (_, i) => ({
    time: PROC_REVEAL_TIME + 0.2 + 1.3 * easeInOutCubic(i / (count - 1)) + 0.1 * (random() - 0.5),
    minX: (i / count) * worldW,
    maxX: ((i + 1) / count) * worldW,
    fade: 0.1 + 0.09 * random(),
    alpha: 0,
    features: null,
  }))
}

const pickSizes = (random: () => number) =>
  slowingTimes(0, PROC_REVEAL_TIME - 0.1, 0.09, 1.22).map((time) => {
    const { tilesX, tilesY } = ProceduralCityPlan.dimensionsForSeed(Math.floor(4294967295 * random()))
    return { time, cols: tilesX, rows: tilesY }
  })
