import { clamp } from '@/core/maths'
import { parkMiller, type Random } from '@/core/prng'
import type { MenuParams } from '../params'

type Context = CanvasRenderingContext2D
type Point = readonly [x: number, y: number]
type Look<Prefix extends string> = Pick<MenuParams, Extract<keyof MenuParams, `${Prefix}${string}`>>

export function hexToRgb(text: string): { r: number; g: number; b: number } {
  const digits = /^#?([0-9a-f]{6})$/i.exec(text)?.[1]
  if (!digits) return { r: 200, g: 160, b: 120 }
  const value = Number.parseInt(digits, 16)
  return { r: value >> 16, g: (value >> 8) & 255, b: value & 255 }
}

/** CSS text of a colour with an opacity: `#ffffff` and 0.5 give `rgba(255,255,255,0.5)`. */
export function withAlpha(color: string, alpha: number): string {
  const { r, g, b } = hexToRgb(color)
  return `rgba(${r},${g},${b},${alpha})`
}

export function withStops(gradient: CanvasGradient, stops: readonly [at: number, color: string, alpha: number][]) {
  for (const [at, color, alpha] of stops) gradient.addColorStop(at, withAlpha(color, alpha))
  return gradient
}

/** A smooth curve over [0, 1] through values at equal steps. */
export function catmullRomSpline(values: readonly number[]): (t: number) => number {
  const last = values.length - 1
  return (t) => {
    const at = clamp(t, 0, 1 - 1e-9) * last
    const i = Math.floor(at)
    const u = at - i
    const [p0, p1, p2, p3] = [Math.max(0, i - 1), i, Math.min(last, i + 1), Math.min(last, i + 2)].map((k) => values[k])
    return (
      0.5 * (2 * p1 + (p2 - p0) * u + (2 * p0 - 5 * p1 + 4 * p2 - p3) * u ** 2 + (3 * p1 - p0 - 3 * p2 + p3) * u ** 3)
    )
  }
}

export const smoothNoise = (random: Random, count: number, amplitude: number) =>
  catmullRomSpline(Array.from({ length: count }, () => (2 * random() - 1) * amplitude))

/** Fills the canvas with a gradient from top to bottom. */
export function drawGradient(context: Context, width: number, height: number, colors: readonly string[]): void {
  const gradient = context.createLinearGradient(0, 0, 0, height)
  for (const [i, color] of colors.entries()) gradient.addColorStop(i / (colors.length - 1), color)
  context.fillStyle = gradient
  context.fillRect(0, 0, width, height)
}

export function drawSun(context: Context, width: number, height: number, look: Look<'sun'>): void {
  const [x, y] = [width * look.sunX, height * look.sunY]
  const radius = (look.sunSize * height) / 1000
  const glow = context.createRadialGradient(x, y, radius, x, y, (look.sunGlowSize * height) / 1000)
  context.fillStyle = withStops(glow, [
    [0, look.sunColor, 0.35],
    [1, look.sunColor, 0],
  ])
  context.fillRect(0, 0, width, height)
  fillDisc(context, x, y, radius, look.sunColor)
}

function fillDisc(context: Context, x: number, y: number, radius: number, color: string): void {
  context.fillStyle = color
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

/** Draws stars, always the same ones for the same seed. */
export function drawStars(context: Context, width: number, height: number, look: Look<'star'>): void {
  const random = parkMiller(look.starSeed)
  const lowness = 1 / (1 + 3 * Math.max(0, look.starConcentration))
  context.save()
  context.globalCompositeOperation = 'screen'
  for (let i = 0; i < look.starCount; i++) {
    const x = random() * width
    const y = random() ** lowness * height
    const size = 0.4 + 0.6 * random()
    const radius = (look.starSize * size * height) / 1000
    const reach = (look.starGlow * size * height) / 1000
    const alpha = look.starOpacity * (0.5 + 0.5 * random())
    if (reach > radius) {
      context.globalAlpha = 1
      context.fillStyle = withStops(context.createRadialGradient(x, y, 0, x, y, reach), [
        [0, look.starColor, 0.4 * alpha],
        [0.3, look.starColor, 0.15 * alpha],
        [1, look.starColor, 0],
      ])
      context.fillRect(x - reach, y - reach, 2 * reach, 2 * reach)
    }
    context.globalAlpha = alpha
    fillDisc(context, x, y, Math.max(radius, 0.5), look.starColor)
  }
  context.restore()
}

/** Paints three soft glows. Returns the line along which bands of colour run over them, and the paint of the bands. */
export function beginSwirls(context: Context, width: number, height: number, look: Look<'swirl'>, random: Random) {
  const { swirlOpacity: opacity, swirlScale: scale } = look
  const colors = [look.swirlColor1, look.swirlColor2, look.swirlColor3]
  const angle = (look.swirlAngle * Math.PI) / 180
  const [along, across] = [Math.cos(angle), Math.sin(angle)]
  const reach = 0.65 * Math.hypot(width, height)
  /** A point on the canvas, given by its distances along the line and beside it. */
  const at = (far: number, beside: number): Point => [
    width * look.swirlCenterX + along * far - across * beside,
    height * look.swirlCenterY + across * far + along * beside,
  ]
  for (const color of colors) {
    const [x, y] = at((random() - 0.5) * reach * 0.4, 0)
    context.fillStyle = withStops(context.createRadialGradient(x, y, 0, x, y, (80 + 120 * random()) * scale), [
      [0, color, 0.3 * opacity],
      [0.5, color, 0.1 * opacity],
      [1, color, 0],
    ])
    context.fillRect(0, 0, width, height)
  }
  /** Paint of a band, which changes its colour on the way and fades out at both ends. */
  const paintOf = (band: number, alpha: number) => {
    const color = colors[band % 3]
    return withStops(context.createLinearGradient(...at(-reach, 0), ...at(reach, 0)), [
      [0, color, 0],
      [0.1, color, alpha],
      [0.5, colors[(band + 1) % 3], 0.9 * alpha],
      [0.9, color, alpha],
      [1, color, 0],
    ])
  }
  return { at, reach, paintOf }
}

const STEPS = 200

/** Draws soft bands of colour that sway along a common line, over three glows. The same seed gives the same picture. */
export function drawSkySwirls(context: Context, width: number, height: number, look: Look<'swirl'>): void {
  const { swirlOpacity: opacity, swirlScale: scale, swirlCount: count } = look
  const random = parkMiller(look.swirlSeed)
  context.save()
  const { at, reach, paintOf } = beginSwirls(context, width, height, look, random)

  const sway = 0.08 * height * scale
  const [slow, quick] = [smoothNoise(random, 5, sway), smoothNoise(random, 7, 0.3 * sway)]
  const common = smoothNoise(random, 6, 3 * scale)
  const own = Array.from({ length: count }, () => smoothNoise(random, 5, (0.4 + 0.8 * random()) * scale))
  const gap = look.swirlGap * scale
  const half = Math.floor(count / 2)
  context.lineWidth = look.swirlWidth * scale
  context.lineCap = context.lineJoin = 'round'
  for (const [i, wobble] of own.entries()) {
    const offset = bandOffset(i, count) * gap
    const alpha = opacity * (0.25 + 0.15 * (1 - Math.min(1, Math.abs(offset) / (half * gap + gap))))
    const [from, to] = [0.01 + 0.03 * random(), 0.97 + 0.03 * random()]
    const points: Point[] = []
    for (let step = 0; step <= STEPS; step++) {
      const t = step / STEPS
      if (t >= from && t <= to)
        points.push(at((t - 0.5) * 2 * reach, slow(t) + quick(t) + offset + common(t) + wobble(t)))
    }
    context.strokeStyle = paintOf(i, alpha)
    strokeSmoothly(context, points)
  }
  context.restore()
}

/**
 * Distance of a band from the common line, in gaps between two bands. First come the bands on one side, then, if the
 * number is odd, the one on the line, then those on the other side.
 */
export function bandOffset(i: number, count: number): number {
  const half = Math.floor(count / 2)
  if (i < half) return -(i + 1)
  return count % 2 ? i - half : i - half + 1
}

function strokeSmoothly(context: Context, points: readonly Point[]): void {
  context.beginPath()
  context.moveTo(...points[0])
  for (let i = 1; i < points.length - 1; i++) {
    const [[x, y], [nextX, nextY]] = [points[i], points[i + 1]]
    context.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2)
  }
  context.lineTo(...points[points.length - 1])
  context.stroke()
}
