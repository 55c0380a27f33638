import { CanvasTexture, SRGBColorSpace } from 'three'
import { FINENESS, openCanvas, PIXELS_PER_UNIT, paintBoard, weather } from './paintBoard'
import type { SignStyle } from './signStyle'

/** Text and icon on a board. */
export interface Inscription {
  readonly text: string
  readonly icon?: Icon
  /** Whether the board has a point on the right. */
  readonly arrow?: boolean
}

/** An icon on a board. Only its silhouette is drawn, in the colour of the text. */
export interface Icon {
  readonly image: HTMLImageElement
  /** Height of the icon, as a share of the board's height. */
  readonly height: number
}

export interface Face {
  readonly texture: CanvasTexture
  /** Width without the point, in units of the scene. */
  readonly width: number
  /** Length of the point, in units of the scene. */
  readonly point: number
  /** Where the icon begins and ends, as shares of the width. */
  readonly icon: readonly [from: number, to: number] | null
}

const ICON_GAP = 20
const LEAST_WIDTH = 0.5

/** Paints the weathered face of a board, which is as long as its text needs. The font must have been loaded. */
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

  const context = paintBoard(frame, style)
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

function silhouette(image: HTMLImageElement, width: number, height: number, color: string): HTMLCanvasElement {
  const context = openCanvas(Math.ceil(FINENESS * width), Math.ceil(FINENESS * height))
  const { canvas } = context
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  context.globalCompositeOperation = 'source-in'
  context.fillStyle = color
  context.fillRect(0, 0, canvas.width, canvas.height)
  return canvas
}
