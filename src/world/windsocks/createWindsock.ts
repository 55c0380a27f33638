import { type BufferGeometry, CylinderGeometry, Float32BufferAttribute } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

// In the windsock's own units, of which five are a metre.
export const POLE_HEIGHT = 200
export const SEGMENT_LENGTH = 24
const SEGMENTS = 5
const MOUTH_RADIUS = 25
const TAIL_RADIUS = 10

const GREY = [0.267, 0.267, 0.267]
const ORANGE = [1, 0.333, 0]
const WHITE = [1, 1, 1]

/**
 * A pole, and a sock of striped segments between six rings. Every ring lies around the origin and knows its number: the
 * shader strings them together as the wind has it. What belongs to the pole has the number −1.
 */
export function createWindsock(): BufferGeometry {
  const parts = [part(new CylinderGeometry(2.4, 4, POLE_HEIGHT, 6).translate(0, POLE_HEIGHT / 2, 0), GREY, () => -1)]
  const radiusAt = (ring: number) => MOUTH_RADIUS + ((TAIL_RADIUS - MOUTH_RADIUS) * ring) / SEGMENTS
  for (let i = 0; i < SEGMENTS; i++) {
    const tube = new CylinderGeometry(radiusAt(i + 1), radiusAt(i), 1, 8, 1, true).rotateX(Math.PI / 2)
    parts.push(part(tube, i % 2 ? WHITE : ORANGE, (z) => (z > 0 ? i + 1 : i)))
  }
  const windsock = mergeGeometries(parts)
  for (const piece of parts) piece.dispose()
  return windsock
}

function part(shape: BufferGeometry, color: readonly number[], ringAt: (z: number) => number): BufferGeometry {
  const positions = shape.getAttribute('position')
  const rings = Array.from({ length: positions.count }, (_, i) => ringAt(positions.getZ(i)))
  return shape
    .deleteAttribute('uv')
    .deleteAttribute('normal')
    .setAttribute(
      'color',
      new Float32BufferAttribute(
        rings.flatMap(() => color),
        3,
      ),
    )
    .setAttribute('ring', new Float32BufferAttribute(rings, 1))
}
