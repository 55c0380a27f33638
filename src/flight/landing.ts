/*
 * Offers a diving bird the roof ahead of it. findLanding drops the offer when the dive is too
 * shallow, searches when its timer is due, and otherwise only moves the mark with the city. Each
 * call during a dive adds deltaTime, so it belongs once in a frame. The record is shared: a later
 * search overwrites what an earlier caller still holds.
 */
import { Vector3 } from 'three'
import type { FlightState } from './FlightState'
import type { LandingCandidate } from './landingPlace'

type Diving = Pick<
  FlightState,
  | 'cityGrid'
  | 'playerObject'
  | 'deltaTime'
  | 'landingConfig'
  | '_swoopPitch'
  | '_mouseHeightOffset'
  | '_landingCandidate'
  | '_landingRoof'
  | '_landingTimer'
>

const body = new Vector3()

/** The roof ahead on which a diving bird can land. Returns the same record every time. */
export function findLanding(flight: Diving): LandingCandidate | null {
  const { cityGrid, playerObject: bird, landingConfig: config } = flight
  if (!config.enabled || !cityGrid || !bird || flight._swoopPitch < config.minSwoop) {
    // Clearing the offer also takes away the slack that lookForRoof grants. The timer keeps its
    // value for the next dive.
    flight._landingCandidate = null
    return null
  }
  flight._landingTimer += flight.deltaTime
  if (flight._landingTimer >= config.interval) {
    flight._landingTimer = 0
    flight._landingCandidate = lookForRoof(flight, cityGrid, bird)
  } else if (flight._landingCandidate) {
    flight._landingCandidate.roofY = flight._landingCandidate.ry + (cityGrid.getRoofSwoopY?.() ?? 0)
  }
  return flight._landingCandidate
}

/** Searches for a roof ahead. While one is on offer, the bird may be a little further above or below it. */
function lookForRoof(
  { landingConfig: config, _landingCandidate, _landingRoof, _mouseHeightOffset }: Diving,
  cityGrid: NonNullable<Diving['cityGrid']>,
  bird: NonNullable<Diving['playerObject']>,
): LandingCandidate | null {
  // Measures from the model, which is drawn away from the bird's own position. Without one, the
  // height offset stands in for that.
  if (bird.children[0]) bird.children[0].getWorldPosition(body)
  else body.copy(bird.position).setY(bird.position.y + _mouseHeightOffset)
  const heading = bird.rotation.y
  // Heading 0 looks along +z and π/2 along +x, hence sine for x and cosine for z.
  const anchor = cityGrid.getNearestRoofAnchor?.(
    body.x + Math.sin(heading) * config.lookAhead,
    body.z + Math.cos(heading) * config.lookAhead,
    config.anchorRadius,
  )
  if (!anchor) return null
  const slack = _landingCandidate ? config.bandHysteresis : 0
  // Negative when the roof is higher than the bird.
  const above = body.y - anchor.roofY
  const isInReach = above >= config.bandBelow - slack && above <= config.bandAbove + slack
  if (!isInReach) return null
  _landingRoof.x = anchor.x
  _landingRoof.z = anchor.z
  _landingRoof.roofY = anchor.roofY
  _landingRoof.ry = anchor.ry
  _landingRoof.r = config.ringRadius
  _landingRoof.roofId = anchor.id
  return _landingRoof
}
