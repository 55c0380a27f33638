// Geometry on the ground plane. Shapes that touch count as overlapping, with a small tolerance.

/** Whether p lies in the triangle a, b, c. */
export function pointInTriangle(
  px: number,
  pz: number,
  ax: number,
  az: number,
  bx: number,
  bz: number,
  cx: number,
  cz: number,
): boolean {
  const [cax, caz, bax, baz, pax, paz] = [cx - ax, cz - az, bx - ax, bz - az, px - ax, pz - az]
  const a = cax * cax + caz * caz
  const b = cax * bax + caz * baz
  const c = cax * pax + caz * paz
  const d = bax * bax + baz * baz
  const e = bax * pax + baz * paz
  const denominator = a * d - b * b
  if (Math.abs(denominator) < 1e-12) return false
  const u = (d * c - b * e) / denominator
  const w = (a * e - b * c) / denominator
  return u >= -1e-7 && w >= -1e-7 && u + w <= 1.0000001
}

/** Whether the lines a–b and c–d cross. Parallel lines never do. */
export function segmentsIntersect(
  ax: number,
  az: number,
  bx: number,
  bz: number,
  cx: number,
  cz: number,
  dx: number,
  dz: number,
): boolean {
  const [rx, rz, sx, sz, qx, qz] = [bx - ax, bz - az, dx - cx, dz - cz, cx - ax, cz - az]
  const cross = rx * sz - rz * sx
  if (Math.abs(cross) < 1e-12) return false
  const t = (qx * sz - qz * sx) / cross
  const u = (qx * rz - qz * rx) / cross
  return t >= -1e-7 && t <= 1.0000001 && u >= -1e-7 && u <= 1.0000001
}

/** Whether the line a–b crosses the outline of a rectangle. */
export function segmentCrossesRect(
  ax: number,
  az: number,
  bx: number,
  bz: number,
  minX: number,
  minZ: number,
  maxX: number,
  maxZ: number,
): boolean {
  return (
    segmentsIntersect(ax, az, bx, bz, minX, minZ, maxX, minZ) ||
    segmentsIntersect(ax, az, bx, bz, maxX, minZ, maxX, maxZ) ||
    segmentsIntersect(ax, az, bx, bz, maxX, maxZ, minX, maxZ) ||
    segmentsIntersect(ax, az, bx, bz, minX, maxZ, minX, minZ)
  )
}

export function triangleOverlapsRect(
  ax: number,
  az: number,
  bx: number,
  bz: number,
  cx: number,
  cz: number,
  minX: number,
  minZ: number,
  maxX: number,
  maxZ: number,
): boolean {
  const holds = (x: number, z: number) => x >= minX && x <= maxX && z >= minZ && z <= maxZ
  const covers = (x: number, z: number) => pointInTriangle(x, z, ax, az, bx, bz, cx, cz)
  return (
    holds(ax, az) ||
    holds(bx, bz) ||
    holds(cx, cz) ||
    covers(minX, minZ) ||
    covers(maxX, minZ) ||
    covers(maxX, maxZ) ||
    covers(minX, maxZ) ||
    segmentCrossesRect(ax, az, bx, bz, minX, minZ, maxX, maxZ) ||
    segmentCrossesRect(bx, bz, cx, cz, minX, minZ, maxX, maxZ) ||
    segmentCrossesRect(cx, cz, ax, az, minX, minZ, maxX, maxZ)
  )
}
