/**
 * A spark that flies off the coo meter when it grows. Its place is in pixels from the meter's corner, its times in
 * seconds, its angles in radians.
 */
export interface Spark {
  x: number
  y: number
  /** Velocity in pixels per second. */
  vx: number
  vy: number
  readonly width: number
  readonly height: number
  angle: number
  readonly spin: number
  readonly gravity: number
  /** Age from which on gravity pulls the spark. */
  readonly hang: number
  age: number
  readonly color: string
}

const STEP = 0.016 // seconds that a frame counts for, however long it took
const LIFE = 1.2 // s
const FLOOR = 160 // px
const { random } = Math

/** Makes four to six sparks. `toLeft` lets them fly back over the meter, for when it is almost full. */
export function throwSparks(x: number, y: number, color: string, toLeft: boolean): Spark[] {
  return Array.from({ length: 4 + Math.floor(3 * random()) }, () => {
    const speed = 20 + 50 * random()
    const angle = 0.9 * random() - 0.6
    const size = 1.8 + 1.2 * random()
    return {
      x: x + 4 * (random() - 0.5),
      y: y + 3 * (random() - 0.5),
      vx: Math.cos(angle) * speed * (toLeft ? -1 : 1),
      vy: Math.sin(angle) * speed - 30 - 40 * random(),
      width: size * (0.7 + 0.6 * random()),
      height: size,
      angle: 2 * Math.PI * random(),
      spin: 12 * (random() - 0.5),
      gravity: 140 + 120 * random(),
      hang: 0.08 * random(),
      age: 0,
      color,
    }
  })
}

/** Moves the sparks by one frame, and removes those that have burnt out. */
export function moveSparks(sparks: Spark[]): void {
  for (let i = sparks.length - 1; i >= 0; i--) {
    const spark = sparks[i]
    spark.age += STEP
    if (spark.age >= spark.hang) spark.vy += spark.gravity * STEP
    spark.x += spark.vx * STEP
    spark.y += spark.vy * STEP
    spark.vx *= 0.98
    spark.angle += spark.spin * STEP
    if (spark.y > FLOOR || spark.age > LIFE) sparks.splice(i, 1)
  }
}

/** Draws the sparks, each with a light upper edge. */
export function drawSparks(canvas: CanvasRenderingContext2D, sparks: readonly Spark[]): void {
  for (const { x, y, width, height, angle, age, color } of sparks) {
    const alpha = age < 0.03 ? age / 0.03 : Math.max(0, 1 - age / LIFE)
    canvas.save()
    canvas.translate(x, y)
    canvas.rotate(angle)
    canvas.globalAlpha = alpha
    canvas.fillStyle = color
    canvas.fillRect(-width / 2, -height / 2, width, height)
    canvas.globalAlpha = 0.45 * alpha
    canvas.fillStyle = 'rgb(255 255 240 / 80%)'
    canvas.fillRect(-width / 2, -height / 2, width, 0.35 * height)
    canvas.restore()
  }
}
