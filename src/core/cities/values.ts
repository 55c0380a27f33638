/** A colour with components from 0 to 1. Tints may go above 1, since they are multiplied with other colours. */
export interface Rgb {
  r: number
  g: number
  b: number
}

export interface Vec2 {
  x: number
  y: number
}

export interface Vec3 extends Vec2 {
  z: number
}

export const rgb = (r: number, g: number, b: number): Rgb => ({ r, g, b })
export const xyz = (x: number, y: number, z: number): Vec3 => ({ x, y, z })
