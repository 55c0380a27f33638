import { type BufferGeometry, Shape } from 'three'

/** A rectangle with rounded corners around the origin. */
export function createRoundedRectShape(width: number, height: number, radius: number): Shape {
  const [x, y] = [width / 2, height / 2]
  return new Shape()
    .moveTo(radius - x, -y)
    .lineTo(x - radius, -y)
    .quadraticCurveTo(x, -y, x, radius - y)
    .lineTo(x, y - radius)
    .quadraticCurveTo(x, y, x - radius, y)
    .lineTo(radius - x, y)
    .quadraticCurveTo(-x, y, -x, y - radius)
    .lineTo(-x, radius - y)
    .quadraticCurveTo(-x, -y, radius - x, -y)
}

/**
 * A board around the origin with rounded corners on the left, and a point on the right that adds `depth` to the width.
 */
export function createArrowShape(width: number, height: number, radius: number, depth: number): Shape {
  const [x, y] = [width / 2, height / 2]
  return new Shape()
    .moveTo(radius - x, -y)
    .lineTo(x, -y)
    .lineTo(x + depth, 0)
    .lineTo(x, y)
    .lineTo(radius - x, y)
    .quadraticCurveTo(-x, y, -x, y - radius)
    .lineTo(-x, radius - y)
    .quadraticCurveTo(-x, -y, radius - x, -y)
}

/**
 * Adds a board with a point to the path of a canvas, its top left corner at the origin. Does not begin or fill the
 * path.
 */
export function traceArrowPath(
  context: CanvasPath,
  width: number,
  height: number,
  depth: number,
  radius: number,
): void {
  context.moveTo(radius, 0)
  context.lineTo(width, 0)
  context.lineTo(width + depth, height / 2)
  context.lineTo(width, height)
  context.lineTo(radius, height)
  context.arcTo(0, height, 0, height - radius, radius)
  context.lineTo(0, radius)
  context.arcTo(0, 0, radius, 0, radius)
  context.closePath()
}

/** Sets the texture coordinates of a flat shape so that a texture covers all of it. */
export function stretchUv(geometry: BufferGeometry): BufferGeometry {
  geometry.computeBoundingBox()
  const { position, uv } = geometry.attributes
  const { min, max } = geometry.boundingBox as NonNullable<typeof geometry.boundingBox>
  for (let i = 0; i < uv.count; i++)
    uv.setXY(i, (position.getX(i) - min.x) / (max.x - min.x), (position.getY(i) - min.y) / (max.y - min.y))
  return geometry
}
