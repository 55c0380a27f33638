/*
 * Runs the bird's wing clip and combines it with a procedural pose. Starting the wing beat stores
 * the mixer and bones that the frame update needs; until both exist, that update returns without
 * doing anything. Crossfading swaps between named actions and records the current name and the
 * time of the change.
 */
import { AnimationMixer, type Object3D } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { findBirdBones, poseBird, releasePose } from '../bird/pose'
import type { FlightState } from '../FlightState'

export type Animated = Pick<
  FlightState,
  'animations' | 'mixer' | 'animationActions' | 'animationState' | 'lastAnimationChange' | '_poseBones'
>

/** Plays the model's first clip, which is the wing beat. A model without clips is not animated. */
export function startWingBeat(flight: Animated, model: Object3D): void {
  if (flight.animations.length === 0) return
  flight.mixer = new AnimationMixer(model)
  flight._poseBones = findBirdBones(model)
  flight.animationActions.primary = flight.mixer.clipAction(flight.animations[0]).play()
  flight.lastAnimationChange = Date.now() / 1000
}

export function crossfade(flight: Animated, name: string): void {
  const next = flight.animationActions[name]
  // A request for the current or an unknown action changes nothing, so repeated calls don't rewind
  // a running clip.
  if (name === flight.animationState || !next) return
  const { CROSSFADE_DURATION } = GameConstants.ANIMATION
  flight.animationActions[flight.animationState]?.fadeOut(CROSSFADE_DURATION)
  // The mixer disables an action once it has faded out, so reset must enable and rewind it before
  // it fades in again.
  next.reset().fadeIn(CROSSFADE_DURATION).play()
  flight.animationState = name
  flight.lastAnimationChange = Date.now() / 1000
}

type Moving = Parameters<typeof poseBird>[0] &
  Pick<FlightState, 'mixer' | '_poseBones' | 'animationsEnabled' | 'inputHandler' | 'deltaTime'>

/** Advances the clip by one frame and lays the pose over it. */
export function animateBird(flight: Moving): void {
  const { mixer, _poseBones: bones, deltaTime } = flight
  if (!mixer || !bones || !flight.animationsEnabled) return
  releasePose(bones)
  mixer.update(deltaTime)
  poseBird(flight, bones, flight.inputHandler?.getFlightLookOffset?.().x ?? 0, deltaTime)
}
