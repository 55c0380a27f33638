/** A point on a roof. */
export interface RoofPoint {
  x: number
  z: number
  /** Height at which the roof is drawn now: a dive raises it. */
  roofY: number
}

/** A roof on which the bird can land. */
export interface LandingCandidate extends RoofPoint {
  /** Height of the roof while no dive raises the city. */
  ry: number
  /** Radius of the ring that marks the roof. */
  r: number
  roofId: string
}
