/** A falling petal, notched like a heart, that turns and sways. Lengths are in CSS pixels, times in seconds. */
interface Petal {
  x: number
  y: number
  /** Nearness from 0 to 1. Near petals are large, fast and out of focus. */
  depth: number
  phase: number
  spin: number // radians a second
  shade: number
}

const MOST_PETALS = 110
const AREA_OF_ONE = 9000 // square pixels of the window for each petal
const SPRITE = 96
const SHADES = ['#9a2440', '#8a2c48', '#a83246', '#7a1f3a']
/** Blur of far, middle and near petals, in pixels of the sprite. */
const BLURS = [1.5, 0, 6]

export class Petals {
  readonly #petals: Petal[] = []
  readonly #sprites = SHADES.map((shade) => BLURS.map((blur) => drawPetal(shade, blur)))
  #time = 0

  /** Adds or removes petals, to suit the size of the window. */
  resize(width: number, height: number): void {
    const count = Math.min(MOST_PETALS, Math.round((width * height) / AREA_OF_ONE))
    while (this.#petals.length < count) this.#petals.push(newPetal(width, height * Math.random()))
    this.#petals.length = count
  }

  draw(canvas: CanvasRenderingContext2D, width: number, height: number, dt: number): void {
    this.#time += dt
    canvas.clearRect(0, 0, width, height)
    for (const petal of this.#petals) {
      const { depth, phase, spin, shade } = petal
      const swing = Math.sin(0.9 * this.#time + phase)
      petal.y += (35 + 75 * depth) * (1 - 0.35 * Math.abs(swing)) * dt
      petal.x += (12 + 40 * swing) * (0.5 + depth) * dt
      const size = 12 + 34 * depth ** 2
      if (petal.y > height + size || petal.x > width + size) Object.assign(petal, newPetal(width, -size))
      const turn = spin * this.#time + phase
      canvas.save()
      canvas.translate(petal.x, petal.y)
      canvas.rotate(0.7 * swing + phase)
      canvas.scale(1, 0.25 + 0.75 * Math.abs(Math.cos(turn))) // narrow when the petal turns its edge to the viewer
      canvas.drawImage(this.#sprites[shade][depth < 0.3 ? 0 : depth < 0.85 ? 1 : 2], -size, -size, 2 * size, 2 * size)
      canvas.restore()
    }
  }
}

const newPetal = (width: number, y: number): Petal => ({
  x: (1.3 * Math.random() - 0.3) * width, // starts further left, since petals drift to the right
  y,
  depth: Math.random(),
  phase: 2 * Math.PI * Math.random(),
  spin: 0.6 + 1.4 * Math.random(),
  shade: Math.floor(SHADES.length * Math.random()),
})

function drawPetal(shade: string, blur: number): HTMLCanvasElement {
  const sprite = document.createElement('canvas')
  sprite.width = sprite.height = SPRITE
  const canvas = sprite.getContext('2d')
  if (!canvas) return sprite
  canvas.scale(SPRITE / 2, SPRITE / 2)
  canvas.translate(1, 1)
  const light = canvas.createLinearGradient(0, -0.6, 0, 0.7)
  light.addColorStop(0, shade)
  light.addColorStop(1, '#5a1a2e')
  // Safari blurs nothing but shadows: only that of the shape falls into the picture, and is then painted.
  canvas.shadowColor = 'black'
  canvas.shadowBlur = 2 * blur
  canvas.shadowOffsetY = SPRITE
  canvas.translate(0, -2)
  canvas.beginPath()
  canvas.moveTo(0, 0.68)
  canvas.bezierCurveTo(-0.72, 0.2, -0.72, -0.62, -0.26, -0.62)
  canvas.quadraticCurveTo(-0.06, -0.62, 0, -0.36)
  canvas.quadraticCurveTo(0.06, -0.62, 0.26, -0.62)
  canvas.bezierCurveTo(0.72, -0.62, 0.72, 0.2, 0, 0.68)
  canvas.fill()
  canvas.translate(0, 2)
  canvas.shadowColor = 'transparent'
  canvas.globalCompositeOperation = 'source-in'
  canvas.fillStyle = light
  canvas.fillRect(-1, -1, 2, 2)
  return sprite
}
