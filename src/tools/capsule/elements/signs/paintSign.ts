/*
 * Paints the textures of the signs on canvases and turns each canvas into a texture. A face is
 * built in layers: the board with its border, then the text, then the weathering over both.
 * Letters without a board skip the first and last layer and get an outline instead. Both ways
 * convert the plan's sizes to whole pixels first, and place text by its measured baseline.
 */
import { CanvasTexture, LinearFilter } from 'three'
import {
  type Context,
  FINENESS,
  type Frame,
  openCanvas,
  PIXELS_PER_UNIT,
  paintBoard,
  weather,
} from '@/menu/signs/paintBoard'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { SignPlan } from './SignPlan'
import { drawSpacedText, findBaseline } from './typography'

/**
 * Used when the parameters give no count, or a count of 0.
 */
const SCRATCHES = 40

const inPixels = (length: number) => Math.round(length * PIXELS_PER_UNIT)

/** Paints the weathered face of a sign. On the back the text is mirrored, as if it shone through. */
export function paintSignFace(params: CapsuleParams, plan: SignPlan, side: 'front' | 'back', hasText: boolean) {
  const { text, textStyle } = plan
  // The width leaves out the arrow's point, which is measured separately. Seen from behind, the
  // point lies on the other side, so the test of its sign is reversed for the back.
  const frame = {
    width: inPixels(plan.width),
    height: inPixels(plan.height),
    point: inPixels(Math.abs(plan.point)),
    pointsLeft: side === 'front' ? plan.point < 0 : plan.point > 0,
    radius: inPixels(Math.max(0, params.cornerRadius - params.borderWidth)),
  }
  const style = {
    ...params,
    signFaceColor: params.faceColor,
    signInnerBorderColor: params.borderColor,
    signScratchCount: params.signScratchCount || SCRATCHES,
  }
  const context = paintBoard(frame, style, shrinkEvenly)
  if (hasText) {
    context.save()
    // A point on the left pushes the body of the board to the right, so the text's middle moves
    // along with it. The mirroring that follows then turns the text about its own middle.
    context.translate(frame.width / 2 + (frame.pointsLeft ? frame.point : 0), 0)
    if (side === 'back') context.scale(-1, 1)
    context.font = textStyle.font
    context.fillStyle = params.textColor
    drawSpacedText(context, text, 0, findBaseline(context, text, frame.height, textStyle), textStyle.letterSpacing)
    context.restore()
  }
  weather(context, frame, style)
  return toTexture(context)
}

/** Moves all edges of a board inwards by `inset`, those of an arrow's point too. */
export function shrinkEvenly(frame: Frame, inset: number): Frame {
  const { width, height, point, radius } = frame
  // Keeps the rim equally wide along the slanted edges. With a point of 40 and a height of 200 it
  // is (107.7 - 40) / 100 = 0.677, so an inset of 13 takes 21.8 from the width and 5.2 from the
  // point.
  const slant = (Math.hypot(point, height / 2) - point) / (height / 2) // 1 where there is no point
  return {
    ...frame,
    width: width - inset * (1 + slant),
    height: height - 2 * inset,
    point: point * (1 - (2 * inset) / height),
    radius: Math.max(0, radius - inset),
  }
}

/** Paints letters with an outline on a transparent background. */
export function paintLetters({ text, textStyle, ...plan }: SignPlan, fillColor: string, strokeColor: string) {
  const [width, height] = [inPixels(plan.width), inPixels(plan.height)]
  const context = openCanvas(FINENESS * width, FINENESS * height)
  context.scale(FINENESS, FINENESS)
  context.font = textStyle.font
  context.lineJoin = 'round'
  context.lineWidth = Math.max(10, Math.round(0.085 * textStyle.fontSize))
  context.strokeStyle = strokeColor
  context.fillStyle = fillColor
  const baseline = findBaseline(context, text, height, textStyle)
  // All outlines come before all fills. Otherwise the outline of one letter could cover the fill
  // of its neighbour.
  for (const mode of ['stroke', 'fill'] as const)
    drawSpacedText(context, text, width / 2, baseline, textStyle.letterSpacing, mode)
  return toTexture(context)
}

function toTexture({ canvas }: Context): CanvasTexture {
  const texture = new CanvasTexture(canvas)
  texture.minFilter = LinearFilter
  texture.generateMipmaps = false
  texture.anisotropy = 4
  return texture
}
