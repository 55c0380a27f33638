import type { Shape } from './Sculptor'

const CABINS = 32
/** How far a cabin stands out from the rim, metres. */
const CABIN = 4.3

/** A Ferris wheel across its front, on two legs that lean to the back. */
export const wheel: Shape = (s, { width, height }) => {
  s.solid()
  const radius = Math.min(width, height - 8) / 2 - CABIN
  const hub = height - radius - CABIN
  const at = (i: number, r = radius): [number, number, number] => {
    const angle = (i / CABINS) * 2 * Math.PI
    return [Math.sin(angle) * r, hub + Math.cos(angle) * r, 0]
  }
  for (let i = 0; i < CABINS; i++) {
    s.beam(at(i), at(i + 1), 1.6)
    s.beam(at(i, 0.95 * radius), at(i + 1, 0.95 * radius), 0.8)
    if (i % 2 === 0) s.beam([0, hub, 0], at(i), 0.35)
    const [x, y] = at(i, radius + 2.5)
    s.box(x, 0, 4, 6, y - 1.8, y + 1.8)
  }
  s.beam([0, hub, -9], [0, hub, 5], 5)
  for (const side of [-1, 1]) s.beam([side * 0.22 * width, 0, -0.3 * height], [0, hub, -6], 3.5)
}
