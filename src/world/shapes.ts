import { type BufferGeometry, Float32BufferAttribute } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/** Sets an attribute, such as the colour, to the same value for every vertex. */
export function fill(shape: BufferGeometry, attribute: string, value: readonly number[]): BufferGeometry {
  const values = Array.from({ length: shape.getAttribute('position').count }, () => value).flat()
  return shape.setAttribute(attribute, new Float32BufferAttribute(values, value.length))
}

/** Merges geometries into a new one and disposes of them. They must have the same attributes. */
export function mergeShapes(parts: BufferGeometry[]): BufferGeometry {
  const whole = mergeGeometries(parts)
  for (const part of parts) part.dispose()
  return whole
}
