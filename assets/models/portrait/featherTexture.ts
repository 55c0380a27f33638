/*
 * Paints the feather texture pixel by pixel and encodes it as a PNG. featherTexture goes through
 * the areas of the atlas, turns each pixel into a place on its patch and lets the patch's brush
 * set one reused Color. That colour still holds the previous pixel, so a brush has to start with
 * copy. The body and wing brushes also share the scale object, which they must fill before they
 * read it. In a brush, later lerps cover earlier ones, so their order matters.
 */
import { createCanvas, ImageData } from '@napi-rs/canvas'
import { Color, LinearSRGBColorSpace } from 'three'
import { clamp, mix, smoothstep } from '@/core/maths'
import { atlas, inPatch, type Patch } from './atlas'
import { EYE, FRONT } from './form'
import { edgesOfFold } from './plumage'
import { type Scale, scaleAt } from './scales'

const SIZE = 2048

/** A colour with the screen's own values, in which colours are mixed here. */
const ink = (hex: number) => new Color().setHex(hex, LinearSRGBColorSpace)
const slate = ink(0x4d5a6d)
const blue = ink(0x8f9cab)
const pale = ink(0xb3bdc8)
const white = ink(0xe4e6e8)
const black = ink(0x1f2229)
const green = ink(0x3a9a78)
const teal = ink(0x36788a)
const violet = ink(0x8f609c)
const mauve = ink(0x7f7888)
const coral = ink(0xcf5a4e)
const horn = ink(0x34343a)
const amber = ink(0xf58220)
const ember = ink(0xc23a12)

/** Sets the colour of a point on a patch. `across` and `down` go from 0 to 1. */
type Brush = (color: Color, across: number, down: number) => void
const scale: Scale = { along: 0, rim: 0, own: 0 }

/**
 * The Record type demands a brush for each area of the atlas, so a new patch doesn't compile
 * without one.
 */
const brushes: Record<Patch, Brush> = {
  body: paintBody,
  wing: paintWing,
  tail: paintTail,
  leg: paintLeg,
  bill: (color, across, down) => color.copy(horn).lerp(pale, 0.25 * smoothstep(0.5, 0, down) * across),
  eye: paintEye,
  cere: (color, across, down) => color.copy(white).lerp(mauve, 0.35 * Math.hypot(across - 0.5, down - 0.5)),
  claw: (color) => color.copy(black),
  thigh: (color, across) =>
    color
      .copy(blue)
      .lerp(mauve, 0.3)
      .multiplyScalar(mix(1, 0.85, across)),
}

/**
 * The texture of the posters' pigeons, in a rock pigeon's colours: blue-grey, two bars on the wing, and a neck of green
 * and violet.
 */
export function featherTexture(): Promise<Uint8Array> {
  // The clamped array rounds and limits what is written, so a colour brightened beyond 1 becomes
  // 255 instead of wrapping round.
  const pixels = new Uint8ClampedArray(4 * SIZE * SIZE)
  const color = new Color()
  for (const patch of Object.keys(atlas) as Patch[]) {
    const [left, top, width, height] = atlas[patch]
    // Both ends are rounded in the same way, so neighbouring areas meet without gap or overlap:
    // the body ends before row 1024, where the wing starts.
    for (let y = Math.round(top * SIZE); y < Math.round((top + height) * SIZE); y++) {
      for (let x = Math.round(left * SIZE); x < Math.round((left + width) * SIZE); x++) {
        // Samples the middle of the pixel. inPatch clamps to 0 and 1, so the border of about 8
        // pixels repeats the colour at the patch's edge.
        brushes[patch](color, ...inPatch(patch, (x + 0.5) / SIZE, (y + 0.5) / SIZE))
        color.convertLinearToSRGB() // undone when it is read: posters show the colours mixed here
        const at = 4 * (y * SIZE + x)
        pixels[at] = 255 * color.r
        pixels[at + 1] = 255 * color.g
        pixels[at + 2] = 255 * color.b
        pixels[at + 3] = 255
      }
    }
  }
  const canvas = createCanvas(SIZE, SIZE)
  canvas.getContext('2d').putImageData(new ImageData(pixels, SIZE, SIZE), 0, 0)
  return canvas.encode('png')
}

function paintBody(color: Color, across: number, down: number): void {
  // Reverses the mapping of addBody in plumage, so that section and angle mean the same here as in
  // skin: angle 0 is the spine, π the belly.
  const section = FRONT * across
  const angle = Math.PI * down
  const front = smoothstep(0.25, 0.75, down)
  scaleAt(scale, (FRONT - section) * 3.4, down * 25)
  const place = section + 0.7 * (scale.own - 0.5) // colours change from feather to feather
  const shimmer = 0.5 + 0.5 * Math.sin(2.2 * angle + 2.6 * section + 1.5 * scale.own)

  // With its higher edge first, smoothstep falls: this one is 1 up to section 5 and 0 from 7.
  color.copy(blue).lerp(pale, 0.3 * smoothstep(7, 5, section) * (1 - front))
  color.lerp(white, 0.75 * (1 - front) * smoothstep(3.4, 4.4, section) * smoothstep(5.8, 5, section)) // a white rump
  color.lerp(slate, 0.45 * smoothstep(4.2, 3, section)) // grey towards the tail
  color.lerp(mauve, 0.7 * front * smoothstep(4.8, 7.5, place))
  // The neck's colours overlap in bands towards the head. On the back, violet is strongest from
  // 9.5, green from 10.5, teal from 11.7 and slate from 12.6. On the front, violet begins 0.6
  // later and green 0.3 later.
  color.lerp(violet, 0.8 * smoothstep(8.1, 9.5, place - 0.6 * front))
  color.lerp(green, (1 - 0.3 * shimmer) * smoothstep(9.5, 10.8, place + 0.3 * (1 - front)))
  color.lerp(teal, smoothstep(10.9, 11.7, place))
  color.lerp(slate, smoothstep(11.5, 12.6, place))
  color.lerp(horn, smoothstep(15.7, 16.2, section)) // dark towards the bill

  const sheen = smoothstep(7.6, 9, section) * smoothstep(12.6, 11, section)
  const relief = mix(0.06, 0.2, sheen)
  const edge = smoothstep(0.7, 1, scale.rim) * smoothstep(0.5, 0.7, scale.along)
  // Lightens a feather from root to tip and darkens its rim near the tip. With relief 0.2 and own
  // 0.5, the factor is 0.84 at the root and 1.08 at the tip, or 0.98 at the tip's rim.
  color.multiplyScalar(1 + relief * (1.2 * scale.along - 0.8 + 0.7 * (scale.own - 0.5) - 0.5 * edge))
  color.multiplyScalar(1 - 0.5 * shadeOfWing(section, angle))

  // Elliptical distance from the same EYE that places the bead in the face, so the dark patch and
  // its pale ring move with the eye. Both have faded out by 0.62.
  const fromEye = Math.hypot(1.25 * (section - EYE.section), 2 * (angle - EYE.angle))
  if (fromEye < 1)
    color.lerp(pale, 0.5 * smoothstep(0.62, 0.5, fromEye)).lerp(black, 0.6 * smoothstep(0.5, 0.42, fromEye))
}

/** Strength of the shadow beside the folded wing, 0 to 1. */
function shadeOfWing(section: number, angle: number): number {
  // Between the edges outside is 0 and the shadow is full; 0.09 radians beyond them it is down to
  // 37%. Ahead of the bend edgesOfFold stays at the bend's edges, so without the last factor the
  // shadow would run on up the neck.
  const { upper, lower } = edgesOfFold(section)
  const outside = Math.max(upper - angle, angle - lower, 0)
  return Math.exp(-outside / 0.09) * smoothstep(8.7, 8.1, section)
}

function paintWing(color: Color, across: number, down: number): void {
  // The mesh has its wing tip at across 0, so back is 0 at the bend and 1 at the tip.
  const back = 1 - across
  const slant = 0.22 * (0.5 - down) // upper feathers reach farther back
  const coverts = 0.42 + slant
  const secondaries = 0.65 + slant
  let relief = 0.1
  if (back < coverts) {
    scaleAt(scale, back * 28, down * 14)
    relief = 0.05
  } else {
    // Behind the coverts lie long feathers side by side, 11 and then 7 wider ones. For 11
    // feathers, down 0.5 gives place 5.5: the middle of a feather, with rim 0 and own 5/11.
    const isLast = back > secondaries
    const count = isLast ? 7 : 11
    const place = down * count + (isLast ? 0.4 : 0)
    scale.along = isLast ? back : (back - coverts) / (secondaries - coverts)
    scale.rim = 2 * Math.abs(place - Math.floor(place) - 0.5)
    scale.own = Math.floor(place) / count
    relief = 0.16
  }
  // Feathers end up to 0.012 sooner at their rims, which gives the bars and shadows a scalloped
  // edge.
  const notch = 0.012 * scale.rim ** 2
  color.copy(pale).lerp(blue, 0.35 * down + 0.3 * smoothstep(0.25, 0, back))
  color.lerp(slate, 0.75 * smoothstep(secondaries - 0.01, secondaries + 0.05, back))
  color.lerp(black, 0.8 * smoothstep(0.72, 0.98, back))
  for (const [end, width] of [
    [coverts, 0.05],
    [secondaries, 0.066],
  ]) {
    // Distance ahead of the feathers' end. The bar is dark from 0 to about width, so it lies on
    // the last stretch of its row.
    const away = end - back - notch
    const reach = smoothstep(0.02, 0.1, down) // the bars end before the back
    color.lerp(black, reach * smoothstep(-0.004, 0.002, away) * smoothstep(width + 0.008, width - 0.008, away))
  }
  color.multiplyScalar(1 + relief * (scale.along - 0.6 + 0.5 * (scale.own - 0.5)))
  color.multiplyScalar(1 - 2.6 * relief * smoothstep(0.84, 1, scale.rim))
  for (const end of [coverts, secondaries]) color.multiplyScalar(1 - 0.35 * under(back - end + notch))
}

/** Shadow of a feather on the one below it, by the distance `behind` its tip. */
const under = (behind: number) => (behind < 0 ? 0 : Math.exp(-behind / 0.012))

function paintTail(color: Color, across: number, down: number): void {
  // Down runs from the middle over the edge to the middle of the underside, so the sine gives both
  // faces the same six feathers a side.
  const side = Math.sin(Math.PI * down) // 0: middle, 1: edge
  const place = side * 6
  const rim = place - Math.floor(place)
  color.copy(blue).lerp(slate, 0.45)
  color.lerp(white, 0.5 * smoothstep(0.94, 1, side) * smoothstep(0.8, 0.7, across))
  color.lerp(black, 0.9 * smoothstep(0.8, 0.825, across - 0.012 * rim))
  color.lerp(slate, 0.6 * smoothstep(0.96, 0.99, across))
  color.multiplyScalar(1.05 - 0.4 * smoothstep(0.86, 1, rim) - 0.08 * rim)
}

function paintLeg(color: Color, across: number, down: number): void {
  // Sixteen rings per limb, however long it is, each darkest at its end.
  const ring = across * 16 - Math.floor(across * 16)
  color.copy(coral).multiplyScalar(1 - 0.28 * smoothstep(0.75, 1, ring) - 0.15 * down)
}

function paintEye(color: Color, across: number, down: number): void {
  // From 0 in the middle to 1 at the bead's rim: pupil to about 0.5, then iris, and a pale ring
  // from about 0.9.
  const away = 2 * Math.hypot(across - 0.5, down - 0.5)
  color.copy(amber).lerp(ember, smoothstep(0.5, 0.85, away))
  color.lerp(black, smoothstep(0.5, 0.44, away))
  color.lerp(pale, smoothstep(0.86, 0.92, away))
  color.lerp(white, smoothstep(0.1, 0.07, Math.hypot(across - 0.6, down - 0.36)))
  color.multiplyScalar(clamp(0.65 + 0.9 * down, 0, 1)) // shadow of the eyelid
}
