import { traceArrowPath } from './signShapes'
import type { SignStyle } from './signStyle'

/** Pixels in which boards are painted, per unit of the scene. */
export const PIXELS_PER_UNIT = 512
/** Resolution of the canvas: how many of its pixels, in each direction, make one pixel of a board's measures. */
export const FINENESS = 2
const GRAIN_SIZE = 128
/** Widths of the rim and of the line at its inner edge: pixels on a board of length 1, in proportion on others. */
const [MARGIN, LINE] = [13, 3]

export interface BoardStyle
  extends Pick<
    SignStyle,
    | 'signFaceColor'
    | 'signGradientEnabled'
    | 'signGradientColor'
    | 'signGradientAngle'
    | 'signGradientStrength'
    | 'signInnerBorderOpacity'
    | 'signInnerBorderMarginColor'
    | 'signInnerBorderMarginOpacity'
    | 'signWeatheringGrain'
    | 'signWeatheringVignette'
    | 'signScratches'
    | 'signScratchCount'
  > {
  readonly signInnerBorderColor?: string
}

/** Outline of a board's face. Lengths are pixels. */
export interface Frame {
  readonly width: number
  readonly height: number
  readonly point: number
  /** Whether the point is on the left. Otherwise it is on the right. */
  readonly pointsLeft?: boolean
  readonly radius: number
}

export type Context = CanvasRenderingContext2D

export const openCanvas = (width: number, height: number): Context => {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  return canvas.getContext('2d') as Context
}

/**
 * Paints an empty board. Whatever is drawn on it afterwards is clipped to its outline. `innerFrame` returns the frame
 * of the line that runs along the rim, whose left and upper edge lie `inset` pixels further in.
 */
export function paintBoard(frame: Frame, style: BoardStyle, innerFrame = shrink): Context {
  const { width, height, point } = frame
  const context = openCanvas(FINENESS * (width + point), FINENESS * height)
  context.scale(FINENESS, FINENESS)
  context.beginPath()
  trace(context, frame)
  context.clip()
  fillGround(context, frame, style)
  const margin = (MARGIN * frame.width) / PIXELS_PER_UNIT
  drawMargin(context, frame, innerFrame(frame, margin), margin, style)
  return context
}

/** The frame of a line `inset` pixels inside a board. Its point is also shorter, so the margin is wider there. */
function shrink(frame: Frame, inset: number): Frame {
  const { width, height, point, radius } = frame
  return {
    ...frame,
    width: width - 2 * inset,
    height: height - 2 * inset,
    point: Math.max(0, point - inset),
    radius: Math.max(0, radius * (1 - (2 * inset) / Math.min(width, height))),
  }
}

/** Adds an outline to the path: that of `frame`, or that of `inner`, which lies `inset` pixels further in. */
function trace(context: Context, frame: Frame, inner = frame, inset = 0): void {
  context.save()
  if (frame.pointsLeft) context.transform(-1, 0, 0, 1, frame.width + frame.point, 0)
  context.translate(inset, inset)
  if (frame.point) traceArrowPath(context, inner.width, inner.height, inner.point, inner.radius)
  else context.roundRect(0, 0, inner.width, inner.height, inner.radius)
  context.restore()
}

function fillGround(context: Context, { width, height, point }: Frame, style: BoardStyle): void {
  const whole = width + point
  context.fillStyle = style.signFaceColor
  context.fillRect(0, 0, whole, height)
  if (!style.signGradientEnabled) return
  const angle = (style.signGradientAngle * Math.PI) / 180
  const reach = Math.hypot(whole, height) / 2
  const [x, y] = [Math.cos(angle) * reach, Math.sin(angle) * reach]
  const gradient = context.createLinearGradient(whole / 2 - x, height / 2 - y, whole / 2 + x, height / 2 + y)
  gradient.addColorStop(0, style.signFaceColor)
  gradient.addColorStop(1, style.signGradientColor)
  context.globalAlpha = style.signGradientStrength
  context.fillStyle = gradient
  context.fillRect(0, 0, whole, height)
  context.globalAlpha = 1
}

/** Draws a tinted rim, and a line at its inner edge. */
function drawMargin(context: Context, frame: Frame, inner: Frame, inset: number, style: BoardStyle): void {
  context.beginPath()
  trace(context, frame)
  trace(context, frame, inner, inset)
  context.globalAlpha = style.signInnerBorderMarginOpacity
  context.fillStyle = style.signInnerBorderMarginColor
  context.fill('evenodd')
  context.beginPath()
  trace(context, frame, inner, inset)
  context.globalAlpha = style.signInnerBorderOpacity
  context.strokeStyle = style.signInnerBorderColor ?? '#1a1a1a'
  context.lineWidth = (LINE * frame.width) / PIXELS_PER_UNIT
  context.stroke()
  context.globalAlpha = 1
}

/** Makes a board look weathered, with grain, darker edges, and scratches that are the same on boards of one size. */
export function weather(context: Context, { width, height, point }: Frame, style: BoardStyle): void {
  const whole = width + point
  context.globalCompositeOperation = 'overlay'
  context.globalAlpha = style.signWeatheringGrain
  context.fillStyle = context.createPattern(grain(), 'repeat') as CanvasPattern
  context.fillRect(0, 0, whole, height)

  const shade = context.createRadialGradient(
    whole / 2,
    height / 2,
    0.3 * Math.min(whole, height),
    whole / 2,
    height / 2,
    0.7 * Math.max(whole, height),
  )
  shade.addColorStop(0, 'rgba(0,0,0,0)')
  shade.addColorStop(1, 'rgba(0,0,0,1)')
  context.globalCompositeOperation = 'multiply'
  context.globalAlpha = style.signWeatheringVignette
  context.fillStyle = shade
  context.fillRect(0, 0, whole, height)

  context.globalCompositeOperation = 'overlay'
  context.globalAlpha = style.signScratches
  for (let i = 0; i < style.signScratchCount; i++) {
    const [x, y] = [scatter(3.1 * i) * whole, scatter(7.3 * i) * height]
    const angle = (scatter(13.7 * i) - 0.5) * 0.4 * Math.PI
    const length = 20 + 80 * scatter(17.9 * i)
    context.strokeStyle = scatter(23.1 * i) > 0.5 ? 'rgba(255,255,255,0.6)' : 'rgba(0,0,0,0.4)'
    context.lineWidth = 0.5 + 1.5 * scatter(31.3 * i)
    context.beginPath()
    context.moveTo(x, y)
    context.lineTo(x + Math.cos(angle) * length, y + Math.sin(angle) * length)
    context.stroke()
  }
}

function grain(): HTMLCanvasElement {
  const context = openCanvas(GRAIN_SIZE, GRAIN_SIZE)
  const noise = context.createImageData(GRAIN_SIZE, GRAIN_SIZE)
  const pixels = new Uint32Array(noise.data.buffer)
  for (let i = 0; i < pixels.length; i++) pixels[i] = 0xff000000 | (0x010101 * Math.floor(256 * Math.random()))
  context.putImageData(noise, 0, 0)
  return context.canvas
}

/** A seemingly random number in [0, 1), always the same one for the same x. */
function scatter(x: number): number {
  const value = 43758.5453 * Math.sin(127.1 * x)
  return value - Math.floor(value)
}
