import { BufferGeometry, Float32BufferAttribute, MathUtils } from 'three'
import { cooEffectConfig } from './cooEffectConfig'

const { sin, cos, PI, max } = Math
const { lerp, smoothstep } = MathUtils

/** Steps per segment of the ring. The random deviations change from segment to segment. */
const STEPS = 4

/**
 * Creates a ring in the x-y plane that looks drawn by hand. The positions form a perfect circle; the attribute `pen`
 * holds the deviations from it, which ring.vert.glsl adds. Outer rings wobble more.
 */
export function createHandDrawnRing(radius: number, ring: number): BufferGeometry {
  const { ringSegments, ringJitter, ringCount, ringGapProbability, ringThicknessVariation } = cooEffectConfig
  const jitter = (ringJitter * (ring + 1)) / ringCount
  const [phase1, phase2, phase3] = [53 * ring + 7, 29 * ring + 113, 73 * ring + 19].map((n) => 2 * PI * hash01(n))
  const tremor = (place: number) => hash01(41 * place + 89 * ring) - 0.5
  const touch = (place: number) => (hash01(131 * (ring + 1) + 17 * place) < ringGapProbability ? 0 : 1)
  /** Interpolates smoothly between the values of neighbouring segments, and from the last to the first one. */
  const along = (what: (place: number) => number, at: number) => {
    const place = Math.floor(at)
    return lerp(what(place % ringSegments), what((place + 1) % ringSegments), smoothstep(at - place, 0, 1))
  }

  const position: number[] = []
  const pen: number[] = []
  const index: number[] = []
  for (let k = 0; k <= ringSegments * STEPS; k++) {
    const at = k / STEPS
    const a = (2 * PI * at) / ringSegments
    const sway = 0.7 * sin(3 * a + phase1) + 0.3 * sin(7 * a + phase2)
    const wobble = jitter * radius * (sway + 0.5 * along(tremor, at))
    const swing = 0.7 * sin(2 * a + phase3) + 0.3 * sin(5 * a + 1.7 * phase3)
    const pressure = along(touch, at) * max(0.1, 1 + ringThicknessVariation * swing)
    for (const side of [-1, 1]) {
      position.push(radius * cos(a), radius * sin(a), 0)
      pen.push(side, wobble, pressure)
    }
    const b = 2 * (k - 1)
    if (k > 0) index.push(b, b + 1, b + 2, b + 1, b + 3, b + 2)
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(position, 3))
    .setAttribute('pen', new Float32BufferAttribute(pen, 3))
    .setIndex(index)
}

/** Pseudo-random number from 0 to 1, always the same for the same `n`. */
function hash01(n: number): number {
  const wide = 43758.5453123 * sin(12.9898 * n)
  return wide - Math.floor(wide)
}
