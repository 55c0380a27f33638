/*
 * Paints the sky in layers onto a 2D context: first the gradient, then ribbons, sun, stars and
 * blurred lights, each only if its switch is on. Later layers lie over earlier ones, so the order
 * of the calls shapes the picture. Ribbons and lights draw their numbers from generators with
 * seeds of their own, so changing one seed leaves the other layer as it was.
 */
import { parkMiller } from '@/core/prng'
import { beginSwirls, drawGradient, drawStars, drawSun, smoothNoise, withAlpha, withStops } from '@/menu/sky/skyPainter'
import type { CapsuleParams } from '../params/capsuleParams'

type Context = CanvasRenderingContext2D

/** Paints the sky. The same parameters and the same size always give the same one. */
export function paintSky(context: Context, width: number, height: number, look: CapsuleParams): void {
  drawGradient(context, width, height, [look.skyTopColor, look.skyMidColor, look.skyBottomColor])
  if (look.showSkySwirls) drawRibbons(context, width, height, look)
  if (look.showSun) drawSun(context, width, height, look)
  if (look.showStars) drawStars(context, width, height, look)
  if (look.showBokeh) drawBokeh(context, width, height, look)
}

/**
 * Steps along a ribbon's edge. An edge has one point more, so that both ends, t = 0 and t = 1, are
 * included.
 */
const STEPS = 200

/** Draws wide ribbons side by side along a common curve, over three glows. They get wider and narrower together. */
function drawRibbons(context: Context, width: number, height: number, look: CapsuleParams): void {
  const { swirlOpacity: opacity, swirlScale: scale, swirlCount: count } = look
  // The numbers come in a fixed order, and `beginSwirls` gets the same generator. One more or one
  // fewer call anywhere changes all ribbons that follow from it.
  const random = parkMiller(look.swirlSeed)
  context.save()
  const { at, reach, paintOf } = beginSwirls(context, width, height, look, random)

  const sway = 0.14 * height * scale
  const spine = [smoothNoise(random, 7, sway), smoothNoise(random, 9, 0.4 * sway), smoothNoise(random, 12, 0.15 * sway)]
  const common = smoothNoise(random, 6, 3 * scale)
  const pulses = 2.5 + 1.5 * random()
  const phase = 2 * Math.PI * random()
  // The narrowest share of the full width: 1 at a `swirlThickVar` of 0, which means no pulsing,
  // and 0.15 at 1.
  const evenness = 1 - 0.85 * look.swirlThickVar
  const halfWidth = (look.swirlWidth * scale * count) / 2

  // `count` ribbons need `count + 1` edges. Neighbours share an edge, so no gap opens between them
  // however the edge wanders.
  const lines = Array.from({ length: count + 1 }, (_, i) => {
    const own = smoothNoise(random, 5, look.swirlGap * scale * (0.3 + 0.5 * random()))
    return Array.from({ length: STEPS + 1 }, (_, step) => {
      const t = step / STEPS
      const pulse = (0.5 + 0.5 * Math.sin(2 * Math.PI * pulses * t + phase)) ** 1.5
      // The last factor tapers the bundle to nothing at both ends. It is 0 at t = 0, 0.6 at t =
      // 0.1, and 1 from a sixth to five sixths.
      const half = halfWidth * (evenness + (1 - evenness) * pulse) * Math.min(1, 6 * t, 6 * (1 - t))
      const middle = spine.reduce((sum, curve) => sum + curve(t), 0)
      // The edges are spread evenly from -1 to 1 times `half`: with 4 ribbons, at -1, -0.5, 0, 0.5
      // and 1. `common` moves them all alike, `own` just this one.
      return at((t - 0.5) * 2 * reach, middle + ((2 * i) / count - 1) * half + common(t) + own(t))
    })
  })

  const middle = (count - 1) / 2
  for (let i = 0; i < count; i++) {
    // The middle ribbon is the strongest. With 5 ribbons it has 0.45 of the opacity and the
    // outermost 0.35. A single ribbon has a `middle` of 0, and `Math.max` keeps that from dividing
    // 0 by 0.
    const alpha = opacity * (0.35 + 0.1 * (1 - Math.abs(i - middle) / Math.max(1, middle)))
    context.fillStyle = paintOf(i, alpha)
    context.beginPath()
    for (const point of lines[i + 1]) context.lineTo(...point)
    // Back along the other edge, so that the outline goes round the ribbon instead of crossing
    // itself.
    for (const point of lines[i].toReversed()) context.lineTo(...point)
    context.fill()
  }
  context.restore()
}

/** Draws lights that are out of focus: soft discs, each with a faint ring. */
function drawBokeh(context: Context, width: number, height: number, look: CapsuleParams): void {
  const random = parkMiller(look.bokehSeed)
  const colors = [look.bokehColor1, look.bokehColor2, look.bokehColor3]
  // Sizes are meant for a sky 1000 high: at a height of 500, a size of 40 gives a radius of 20.
  const unit = height / 1000
  context.save()
  // Overlapping lights brighten each other and the sky, and never darken them. `restore` ends this
  // mode.
  context.globalCompositeOperation = 'screen'
  for (let i = 0; i < look.bokehCount; i++) {
    const [x, y] = [random() * width, random() * height]
    const radius = (look.bokehMinSize + random() * (look.bokehMaxSize - look.bokehMinSize)) * unit
    const color = colors[Math.floor(random() * 3)]
    const alpha = look.bokehOpacity * (0.3 + 0.7 * random())
    context.fillStyle = withStops(context.createRadialGradient(x, y, 0, x, y, radius), [
      [0, color, 0.6 * alpha],
      [0.5, color, 0.3 * alpha],
      [0.75, color, 0.15 * alpha],
      [1, color, 0],
    ])
    context.beginPath()
    context.arc(x, y, radius, 0, 2 * Math.PI)
    context.fill()
    context.beginPath()
    context.arc(x, y, 0.72 * radius, 0, 2 * Math.PI)
    context.strokeStyle = withAlpha(color, 0.25 * alpha)
    context.lineWidth = Math.max(1, 0.08 * radius)
    context.stroke()
  }
  context.restore()
}
