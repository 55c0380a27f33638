/** A point on a roof, as high as the roof is drawn now. */
export interface RoofPoint {
  x: number
  z: number
  roofY: number
}

/** A roof on which the bird can land. */
export interface LandingCandidate extends RoofPoint {
  /** As high as the roof is while no dive raises the city. */
  ry: number
  /** Of the ring that marks it. */
  r: number
  roofId: string
}
