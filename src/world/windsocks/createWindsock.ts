import { type BufferGeometry, CylinderGeometry, Float32BufferAttribute } from 'three'
import { fill, mergeShapes } from '../shapes'

// Lengths are in the windsock's own units, of which five are a metre.
export const POLE_HEIGHT = 200
export const SEGMENT_LENGTH = 24
const SEGMENTS = 5
const MOUTH_RADIUS = 25
const TAIL_RADIUS = 10

const GREY = [0.267, 0.267, 0.267]
const ORANGE = [1, 0.333, 0]
const WHITE = [1, 1, 1]

/**
 * Creates the geometry of a pole and a sock of striped segments between six rings. All rings lie around the origin. The
 * attribute `ring` holds their index, by which the shader arranges them in the wind; it is −1 for the pole.
 */
export function createWindsock(): BufferGeometry {
  const pole = new CylinderGeometry(2.4, 4, POLE_HEIGHT, 6).translate(0, POLE_HEIGHT / 2, 0)
  const parts = [fill(fill(pole, 'color', GREY), 'ring', [-1])]
  const radiusAt = (ring: number) => MOUTH_RADIUS + ((TAIL_RADIUS - MOUTH_RADIUS) * ring) / SEGMENTS
  for (let i = 0; i < SEGMENTS; i++) {
    const tube = new CylinderGeometry(radiusAt(i + 1), radiusAt(i), 1, 8, 1, true).rotateX(Math.PI / 2)
    const corners = tube.getAttribute('position')
    const rings = Array.from({ length: corners.count }, (_, corner) => (corners.getZ(corner) > 0 ? i + 1 : i))
    parts.push(fill(tube, 'color', i % 2 ? WHITE : ORANGE).setAttribute('ring', new Float32BufferAttribute(rings, 1)))
  }
  return mergeShapes(parts)
}
