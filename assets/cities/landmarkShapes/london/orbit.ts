import { braces, rods } from '../parts'
import type { Shape, Vector } from '../Sculptor'

/** A looped tube of red steel around a lift, with a viewing platform. */
export const orbit: Shape = (s) => {
  s.solid()
  s.turned(0, 0, 10, [6, 0], [6, 84])
  s.turned(0, 0, 16, [16, 82], [21, 88], [20, 98], [12, 99])
  const loop = Array.from({ length: 73 }, (_, i): Vector => {
    const t = i / 72
    const angle = t * 5.2 * Math.PI
    const radius = 9 + 9 * Math.sin(t * 3 * Math.PI) ** 2
    return [radius * Math.cos(angle), 4 + 111 * Math.sin(t * 1.18 * (Math.PI / 2)) ** 1.2, radius * Math.sin(angle)]
  })
  const inner = loop.map(([x, y, z]): Vector => [x * 0.72, y - 2.6, z * 0.72])
  rods(s, loop, 1.7)
  rods(s, inner, 1.3)
  for (let i = 1; i < loop.length; i++) braces(s, [loop[i - 1], loop[i]], [inner[i - 1], inner[i]], 1, 0.6)
  for (const angle of [0.4, 2.5, 4.6]) s.beam([15 * Math.cos(angle), 0, 15 * Math.sin(angle)], [0, 60, 0], 1.6, false)
}
