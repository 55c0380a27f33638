/** A ray from the camera: its direction, of length 1, and the point that it meets. Metres. */
export interface Sight {
  dx: number
  dy: number
  dz: number
  distance: number
  x: number
  y: number
  z: number
}
