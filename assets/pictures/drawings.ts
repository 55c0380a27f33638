import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { createCanvas, GlobalFonts, Path2D, type SKRSContext2D } from '@napi-rs/canvas'

const ink = '#000'

/** A pigeon on its feet, looking to the right, in a square of 512. */
const bird = new Path2D(`
  M 446 142 C 432 152 420 156 406 156 C 404 174 408 190 418 210 C 446 268 424 352 346 392 C 308 410 262 414 226 406
  C 176 424 128 440 82 450 C 60 454 48 436 62 420 C 106 372 134 322 176 266 C 212 218 282 206 316 164
  C 326 128 332 86 372 82 C 398 80 414 96 416 120 C 428 124 438 130 446 142 Z
  M 382 110 a 9 9 0 1 0 0.1 0 Z`)
const legs = new Path2D(`
  M 270 404 L 264 462 M 230 474 L 264 460 L 300 472 M 322 396 L 328 458 M 294 470 L 328 456 L 366 468`)
const wing = new Path2D('M 362 262 C 352 332 276 358 206 368 C 166 376 128 392 96 414')
const bars = new Path2D('M 278 262 C 268 294 248 318 220 336 M 234 270 C 224 296 206 318 184 334')

function pigeon(context: SKRSContext2D, colour: string): void {
  context.fillStyle = colour
  context.fill(bird, 'evenodd')
  context.strokeStyle = colour
  context.lineCap = context.lineJoin = 'round'
  context.lineWidth = 11
  context.stroke(legs)
  // The lines of the wing are cut out of the body.
  context.globalCompositeOperation = 'destination-out'
  context.lineWidth = 9
  context.stroke(wing)
  context.lineWidth = 13
  context.stroke(bars)
  context.globalCompositeOperation = 'source-over'
}

/** The game's icon of a pigeon: black on a transparent ground. */
export async function birdIcon(): Promise<Uint8Array> {
  const canvas = createCanvas(512, 512)
  const context = canvas.getContext('2d')
  context.setTransform(1.2, 0, 0, 1.2, 256 - 1.2 * 247, 256 - 1.2 * 278) // the pigeon reaches the edges of the square
  pigeon(context, ink)
  return canvas.encode('png')
}

/**
 * The pointing hand of the studio's logo. It turns about a point at half its width and 72 % of its height, and only
 * what lies within a third of its height from there is ever seen.
 */
export async function pointingHand(): Promise<Uint8Array> {
  const canvas = createCanvas(400, 720)
  const context = canvas.getContext('2d')
  context.fillStyle = ink
  context.beginPath()
  context.roundRect(104, -40, 172, 330, 10) // sleeve
  context.roundRect(88, 302, 204, 42, 14) // cuff
  context.fill()
  context.fill(
    new Path2D(`
    M 116 356 L 264 356 C 282 400 296 430 302 470 C 308 506 302 540 290 560 C 278 576 258 570 256 550
    C 254 524 250 506 240 492 L 230 500 L 230 688 C 230 724 172 724 172 688 L 172 560
    C 172 590 122 592 122 562 L 122 548 C 120 576 76 574 76 546 L 76 530 C 74 552 38 548 40 520
    C 42 460 84 410 116 356 Z`),
  )
  context.globalCompositeOperation = 'destination-out'
  context.lineCap = 'round'
  context.lineWidth = 9
  context.stroke(
    new Path2D('M 172 566 L 172 474 M 122 552 L 126 466 M 76 534 L 86 470 M 240 492 C 234 470 222 456 206 450'),
  )
  context.lineWidth = 6
  context.stroke(new Path2D('M 186 676 C 190 662 212 662 216 676'))
  return canvas.encode('png')
}

/** The game's title in two lines, with a few pigeons on top. */
export async function titleLogo(top: string, bottom: string): Promise<Uint8Array> {
  const { resolve } = createRequire(import.meta.url)
  GlobalFonts.register(await readFile(resolve('@fontsource/overpass/files/overpass-latin-900-normal.woff2')), 'Title')
  const canvas = createCanvas(1080, 380)
  const context = canvas.getContext('2d')
  context.textAlign = 'center'
  const lines = [
    { text: top, size: 140, y: 164 },
    { text: bottom, size: 178, y: 330 },
  ]
  const cream = context.createLinearGradient(0, 60, 0, 340)
  cream.addColorStop(0, '#ffffff')
  cream.addColorStop(1, '#ffe3c4')
  for (const [colour, shift] of [
    ['#262b4d', 9],
    [cream, 0],
  ] as const) {
    for (const { text, size, y } of lines) {
      context.font = `900 ${size}px Title`
      context.lineJoin = 'round'
      context.lineWidth = 20
      context.strokeStyle = '#262b4d'
      if (shift) context.strokeText(text, 540, y + shift)
      context.fillStyle = colour
      context.fillText(text, 540, y + shift)
    }
  }
  // The pigeons stand on the tall letters and look at one another. One with a negative size looks left.
  for (const [x, y, size] of [
    [112, 198, 118],
    [234, 231, 92],
    [972, 231, -112],
  ]) {
    context.setTransform(size / 512, 0, 0, Math.abs(size) / 512, x - size / 2, y - Math.abs(size) * 0.93)
    pigeon(context, '#262b4d')
  }
  return canvas.encode('png')
}
