/*
 * Puts a zigzag of struts and a ring of floodlights around a `bowl` that gets only 0.72 of the
 * height, which leaves the rest for the lights.
 */
import { rods } from '../parts'
import type { Shape } from '../Sculptor'
import { bowl, onRing } from '../stadium'

/** A stadium with white struts in a zigzag around the stands, and triangles of floodlights on the roof. */
export const londonStadium: Shape = (s, size) => {
  const roof = 0.72 * size.height
  const [struts, lamps] = [28, 14]
  bowl(s, { ...size, height: roof })
  // Has 57 points for 28 struts: even ones at the foot, odd ones near the roof. The last has a
  // share of 56 / 2 / 28 = 1, a full turn, and so closes the ring.
  const zigzag = Array.from({ length: 2 * struts + 1 }, (_, i) =>
    i % 2 ? onRing(size, 1.01, 0.94 * roof, i / 2 / struts) : onRing(size, 0.97, 0, i / 2 / struts),
  )
  rods(s, zigzag, 1.6)
  for (let i = 0; i < lamps; i++) {
    const at = (share: number, y: number, aside: number) => onRing(size, share, y, (i + aside) / lamps)
    const [left, right, top] = [at(0.72, 0.9 * roof, 0.18), at(0.72, 0.9 * roof, 0.82), at(0.8, size.height - 1, 0.5)]
    rods(s, [left, top, right, left], 1.8)
    // The lamp bar joins the midpoints of the triangle's two slopes: 0.34 lies halfway between
    // 0.18 and 0.5.
    rods(s, [at(0.76, 0.5 * (0.9 * roof + size.height), 0.34), at(0.76, 0.5 * (0.9 * roof + size.height), 0.66)], 3.5)
    s.beam(top, at(0.97, 0.96 * roof, 0.5), 1, false)
  }
}
