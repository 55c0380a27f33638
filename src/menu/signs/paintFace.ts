import { CanvasTexture, SRGBColorSpace } from 'three'
import { traceArrowPath } from './signShapes'
import type { SignStyle } from './signStyle'

/** What stands on a board. */
export interface Inscription {
  readonly text: string
  readonly icon?: Icon
  /** It has a point on the right. */
  readonly arrow?: boolean
}

/** Only its outline counts: it has the colour of the text. */
export interface Icon {
  readonly image: HTMLImageElement
  /** Of the board's height. */
  readonly height: number
}

export interface Face {
  readonly texture: CanvasTexture
  /** Without the point. Units of the scene. */
  readonly width: number
  readonly point: number
  /** Where the icon begins and ends: shares of the width. */
  readonly icon: readonly [from: number, to: number] | null
}

/** Everything below counts in these. */
const PIXELS_PER_UNIT = 512
/** The canvas has so many more. */
const FINENESS = 2
const ICON_GAP = 20
const LEAST_WIDTH = 0.5
const GRAIN_SIZE = 128

/** Numbers of the face in pixels. */
interface Frame {
  readonly width: number
  readonly height: number
  readonly point: number
  readonly radius: number
}

type Context = CanvasRenderingContext2D

const openCanvas = (width: number, height: number): Context => {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  return canvas.getContext('2d') as Context
}

/** A board's face, as long as its word, printed and weathered. The font must be there. */
export function paintFace({ text, icon, arrow }: Inscription, style: SignStyle): Face {
  const ruler = openCanvas(1, 1)
  ruler.font = style.font
  const textWidth = ruler.measureText(text).width
  const height = Math.round(style.signHeight * PIXELS_PER_UNIT)
  const iconHeight = icon ? icon.height * height : 0
  const iconWidth = icon ? iconHeight * (icon.image.naturalWidth / icon.image.naturalHeight || 1) : 0
  const written = textWidth + (icon ? ICON_GAP + iconWidth : 0)
  const width = Math.round(Math.max(LEAST_WIDTH * PIXELS_PER_UNIT, written + 2 * style.textPadding))
  const point = arrow ? Math.round(0.4 * height) : 0
  const radius = Math.round(Math.max(0, style.cornerRadius - style.borderWidth) * PIXELS_PER_UNIT)
  const frame = { width, height, point, radius }

  const context = openCanvas(FINENESS * (width + point), FINENESS * height)
  context.scale(FINENESS, FINENESS)
  context.beginPath()
  trace(context, frame)
  context.clip()
  fillGround(context, frame, style)
  drawMargin(context, frame, style)

  const start = (width - written) / 2
  context.font = style.font
  context.textBaseline = 'middle'
  context.fillStyle = style.textColor
  context.fillText(text, start, height / 2 + style.textOffsetY)
  const iconStart = start + textWidth + ICON_GAP
  if (icon) {
    const stamp = silhouette(icon.image, iconWidth, iconHeight, style.textColor)
    context.drawImage(stamp, iconStart, (height - iconHeight) / 2, iconWidth, iconHeight)
  }
  weather(context, frame, style)

  const texture = new CanvasTexture(context.canvas)
  texture.colorSpace = SRGBColorSpace
  texture.anisotropy = 4
  return {
    texture,
    width: width / PIXELS_PER_UNIT,
    point: point / PIXELS_PER_UNIT,
    icon: icon ? [iconStart / width, (iconStart + iconWidth) / width] : null,
  }
}

/** The outline, or one that lies `inset` pixels further in. */
function trace(context: Context, { width, height, point, radius }: Frame, inset = 0): void {
  const [w, h] = [width - 2 * inset, height - 2 * inset]
  const r = Math.max(0, radius * (1 - (2 * inset) / Math.min(width, height)))
  context.translate(inset, inset)
  if (point) traceArrowPath(context, w, h, Math.max(0, point - inset), r)
  else context.roundRect(0, 0, w, h, r)
  context.translate(-inset, -inset)
}

function fillGround(context: Context, { width, height, point }: Frame, style: SignStyle): void {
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

/** A tinted rim, and a line at its inner edge. */
function drawMargin(context: Context, frame: Frame, style: SignStyle): void {
  const unit = frame.width / PIXELS_PER_UNIT
  context.beginPath()
  trace(context, frame)
  trace(context, frame, 13 * unit)
  context.globalAlpha = style.signInnerBorderMarginOpacity
  context.fillStyle = style.signInnerBorderMarginColor
  context.fill('evenodd')
  context.beginPath()
  trace(context, frame, 13 * unit)
  context.globalAlpha = style.signInnerBorderOpacity
  context.strokeStyle = '#1a1a1a'
  context.lineWidth = 3 * unit
  context.stroke()
  context.globalAlpha = 1
}

function silhouette(image: HTMLImageElement, width: number, height: number, color: string): HTMLCanvasElement {
  const context = openCanvas(Math.ceil(FINENESS * width), Math.ceil(FINENESS * height))
  const { canvas } = context
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  context.globalCompositeOperation = 'source-in'
  context.fillStyle = color
  context.fillRect(0, 0, canvas.width, canvas.height)
  return canvas
}

/** Years outside: grain, darker edges, and scratches that are the same on boards of the same size. */
function weather(context: Context, { width, height, point }: Frame, style: SignStyle): void {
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

/** A number in [0, 1) that belongs to x. */
function scatter(x: number): number {
  const value = 43758.5453 * Math.sin(127.1 * x)
  return value - Math.floor(value)
}
