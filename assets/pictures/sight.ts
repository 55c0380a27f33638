/** One look of the painter: the direction, of length 1, and the place where it ends. Metres. */
export interface Sight {
  dx: number
  dy: number
  dz: number
  distance: number
  x: number
  y: number
  z: number
}
