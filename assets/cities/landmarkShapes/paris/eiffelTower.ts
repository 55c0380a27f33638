/*
 * Stacks three iron stages, then adds masonry blocks, platforms, arches and the top. Stage and
 * platform heights belong together: the lower stages end at 57 and 114, the next begin at 62 and
 * 119, and the platforms fill those gaps. The measures are fixed, whatever the landmark's size.
 */
import { ironTower } from '../ironTower'
import { rods } from '../parts'
import { rectangle, type Shape, type Vector } from '../Sculptor'

export const eiffelTower: Shape = (s) => {
  s.solid()
  // A leg 25 wide with its outer edge at 62 has its centre at 62 - 12.5 = 49.5, where its masonry
  // block goes.
  ironTower(
    s,
    [
      { y: 0, reach: 62, leg: 25 },
      { y: 28, reach: 48, leg: 20 },
      { y: 57, reach: 36, leg: 15 },
    ],
    2.2,
    15,
  )
  ironTower(
    s,
    [
      { y: 62, reach: 32, leg: 14 },
      { y: 88, reach: 24.5, leg: 11.5 },
      { y: 114, reach: 18.5, leg: 10 },
    ],
    1.9,
    13,
  )
  ironTower(
    s,
    [
      { y: 119, reach: 16.5 },
      { y: 150, reach: 12.4 },
      { y: 190, reach: 9 },
      { y: 232, reach: 6.6 },
      { y: 274, reach: 5 },
    ],
    1.8,
    13,
  )
  // Each leg stands on a block of masonry.
  for (const x of [-49.5, 49.5]) for (const z of [-49.5, 49.5]) s.hipped(x, z, 28, 28, 0, 2, 4, 2)

  const platforms = [
    [74, 57, 62],
    [41, 114, 119],
    [17, 273, 279],
  ]
  for (const [side, bottom, top] of platforms) {
    s.loft([
      { y: bottom - 2, outline: rectangle(0, 0, 0.92 * side, 0.92 * side) },
      { y: bottom, outline: rectangle(0, 0, side, side) },
      { y: top, outline: rectangle(0, 0, side, side) },
    ])
    s.face(...rectangle(0, 0, 0.92 * side, 0.92 * side).map(([x, z]): Vector => [x, bottom - 2, z]))
  }
  // Below the first platform an arch spans from leg to leg.
  for (const turn of [0, 90, 180, 270]) {
    const side = s.at(0, 0, turn)
    // With a radius of 37 the arc climbs from x = -37, y = 14, z = 51 to its crown at x = 0, y =
    // 53, z = 37. It leans inwards as the legs do and stays below the platform's underside at 55.
    const arc = (radius: number, z: number) =>
      Array.from({ length: 13 }, (_, i): Vector => {
        const angle = (i / 12) * Math.PI
        return [-radius * Math.cos(angle), 14 + (radius + 2) * Math.sin(angle), z + 14 * (1 - Math.sin(angle))]
      })
    rods(side, arc(37, 37), 1.6)
    rods(side, arc(33.5, 37), 1.2)
  }
  s.turned(0, 0, 8, [12, 279], [12, 286], [7, 290], [6, 296], [2.4, 302])
  s.turned(0, 0, 6, [1.8, 300], [1.2, 318], [0.3, 330])
}
