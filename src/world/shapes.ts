import { type BufferGeometry, Float32BufferAttribute } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/** Gives every corner of a shape the same value: its colour, say. */
export function fill(shape: BufferGeometry, attribute: string, value: readonly number[]): BufferGeometry {
  const values = Array.from({ length: shape.getAttribute('position').count }, () => value).flat()
  return shape.setAttribute(attribute, new Float32BufferAttribute(values, value.length))
}

/** Makes one shape of several. They must have the same attributes, and are gone then. */
export function mergeShapes(parts: BufferGeometry[]): BufferGeometry {
  const whole = mergeGeometries(parts)
  for (const part of parts) part.dispose()
  return whole
}
