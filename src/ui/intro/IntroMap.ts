import type { CityConfig } from '@/core/cities/types'
import { isMobile } from '@/core/device/DevicePerformance'
import { fileAddress } from '@/core/fileAddress'
import { mulberry32 } from '@/core/prng'
import { getProceduralPlan } from '@/procgen/registry'
import { isBareCell } from './bareCells'
import { poseOverMap } from './birdPose'
import { buildCellPicks, type MapGrid, type MapTile, pickAt, type Timed } from './cellRoulette'
import { frameSlab, mapOpacity } from './framing'
import { PlanPainting } from './PlanPainting'
import type { PigeonScreenPose } from './screenPose'
import { cellMiddleU, cellMiddleV, drawPin, drawSlab, projectX, projectY } from './slab'

// Durations in seconds.
export const ZOOM_TIME = 1.65
const HOP_TIME = 1.15
const PICTURE_FADE_MS = 350

/** Where a new game begins, in world units. */
export interface Spawn {
  spawnX: number
  spawnZ: number
}

/**
 * Animation before a new game: the chosen city as a slab on a table. Cells light up on it until one is left. Then the
 * map zooms in on that cell, and the bird hops in.
 */
export class IntroMap {
  readonly #grid: MapGrid
  readonly #picks: (MapTile & Timed)[]
  readonly #chosen: MapTile & Timed
  readonly #context: CanvasRenderingContext2D | null
  readonly #painting: PlanPainting | null = null
  readonly #picture = new Image()
  /** Time at which the map appeared, as `performance.now()` counts. Infinite before. */
  #shownAt = Number.POSITIVE_INFINITY
  /** Time at which the zoom began, as `performance.now()` counts. Infinite before. */
  #zoomedAt = Number.POSITIVE_INFINITY
  /** Time at which the city's picture had loaded, as `performance.now()` counts. Infinite before. */
  #picturedAt = Number.POSITIVE_INFINITY
  #request = 0
  readonly #listening = new AbortController()

  /** Pixels of the canvas for each CSS pixel. */
  #sharpness = 1
  readonly #view = { scale: 1, x: 0, y: 0 }
  /** Middle of the chosen cell on the page, in CSS pixels. */
  readonly #cell = { x: 0, y: 0 }
  readonly #pose: PigeonScreenPose = { x: 0, y: 0, sizePx: 0, bank: 0, pitch: 0, opacity: 1 }

  constructor(
    readonly canvas: HTMLCanvasElement,
    readonly city: CityConfig | null,
    /** Whether the player wants less motion. The chosen cell is then lit at once, and nothing zooms or flies. */
    readonly isCalm: boolean,
    readonly moveBird: (pose: PigeonScreenPose) => void,
  ) {
    const plan = city?.id === 'procedural' ? getProceduralPlan() : null
    this.#grid = { cols: city?.validation.tilesX || 6, rows: city?.validation.tilesY || 6 }
    const picks = buildCellPicks(this.#grid, mulberry32(Date.now()), (cell) => city !== null && isBareCell(city, cell))
    this.#chosen = picks[picks.length - 1]
    if (isCalm) this.#chosen.time = picks[0].time
    this.#picks = isCalm ? [this.#chosen] : picks
    this.#context = canvas.getContext('2d')
    if (plan) this.#painting = new PlanPainting(plan)
    else if (city && city.id !== 'procedural') this.#picture.src = fileAddress(`./maps-overview/${city.id}.webp`)
    this.#picture.onload = () => {
      this.#picturedAt = performance.now()
    }
    this.#fit()
    addEventListener('resize', this.#fit, { signal: this.#listening.signal })
  }

  /** Where the game begins: the middle of the chosen cell. Null if the city is unknown. */
  get spawn(): Spawn | null {
    if (!this.city) return null
    const { tileSize } = this.city.world
    return { spawnX: (this.#chosen.col + 0.5) * tileSize, spawnZ: (this.#chosen.row + 0.5) * tileSize }
  }

  show(): void {
    this.#shownAt = performance.now()
    this.#draw(this.#shownAt)
  }

  zoom(): void {
    this.#zoomedAt = performance.now()
    const seconds = (this.#zoomedAt - this.#shownAt) / 1000
    this.#chosen.time = Math.min(this.#chosen.time, seconds) // lit even if the player skips ahead
    this.#painting?.hurry(seconds)
  }

  dispose(): void {
    cancelAnimationFrame(this.#request)
    this.#listening.abort()
    this.#picture.src = '' // frees the memory, which the world needs
    this.canvas.width = this.canvas.height = 1
  }

  readonly #fit = (): void => {
    this.#sharpness = Math.min(devicePixelRatio || 1, isMobile() ? 1.5 : 2)
    this.canvas.width = innerWidth * this.#sharpness
    this.canvas.height = innerHeight * this.#sharpness
    if (this.#context) this.#context.imageSmoothingQuality = 'high'
  }

  readonly #draw = (now: number): void => {
    this.#request = requestAnimationFrame(this.#draw)
    const seconds = Math.max(0, now - this.#shownAt) / 1000
    const zoomSeconds = Math.max(0, now - this.#zoomedAt) / 1000
    const zoom = Math.min(1, zoomSeconds / ZOOM_TIME)
    if (this.isCalm) frameSlab(this.#view, this.canvas, 1.2, 0, this.#grid, this.#chosen)
    else frameSlab(this.#view, this.canvas, seconds, zoom, this.#grid, this.#chosen)
    this.canvas.style.opacity = String(mapOpacity(seconds, zoom))
    if (this.#context) this.#drawMap(this.#context, seconds, now)
    this.#flyBird(zoom, this.isCalm ? 0 : Math.min(1, zoomSeconds / HOP_TIME))
  }

  #drawMap(context: CanvasRenderingContext2D, seconds: number, now: number): void {
    const view = this.#view
    const painting = this.#painting
    painting?.paint(seconds)
    const grid = (!this.isCalm && painting?.trialSize(seconds)) || this.#grid
    const map = painting?.canvas ?? this.#picture
    const opacity = painting?.opacity(seconds) ?? Math.min(1, Math.max(0, now - this.#picturedAt) / PICTURE_FADE_MS)
    context.clearRect(0, 0, this.canvas.width, this.canvas.height)
    drawSlab(context, view, grid, map, opacity, this.#sharpness)
    const lit = pickAt(this.#picks, seconds)
    if (lit) drawPin(context, view, grid, lit)
  }

  #flyBird(zoom: number, share: number): void {
    const u = cellMiddleU(this.#grid, this.#chosen)
    const v = cellMiddleV(this.#grid, this.#chosen)
    this.#cell.x = projectX(this.#view, u, v) / this.#sharpness
    this.#cell.y = projectY(this.#view, u, v) / this.#sharpness
    poseOverMap(this.#pose, this.#cell, share)
    this.#pose.opacity = 1 - Math.max(0, zoom - 0.78) / 0.22
    this.moveBird(this.#pose)
  }
}
