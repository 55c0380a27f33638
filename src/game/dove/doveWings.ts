import { type AnimationAction, MathUtils } from 'three'
import { clamp, mix, smoothstep } from '@/core/maths'

const { randFloat } = MathUtils

/** State of the wings of a dove, which beat and glide in turn. */
export interface DoveWings {
  _isGlidePhase: boolean
  /** Seconds since the current phase, beating or gliding, began. */
  _cycleTime: number
  _nextFlapDuration: number
  _nextGlideDuration: number
  /** How far the wings are held still, 0 to 1. */
  _glideAmount: number
  _glideOscillation: number
  _wasGlideIntent: boolean
  _glideIntentBlend: number
}

const randomFlap = () => randFloat(6, 11)
const randomGlide = () => randFloat(1.8, 4)

export const restingWings = (): DoveWings => ({
  _isGlidePhase: false,
  _cycleTime: 0,
  _nextFlapDuration: randomFlap(),
  _nextGlideDuration: randomGlide(),
  _glideAmount: 0,
  _glideOscillation: 0,
  _wasGlideIntent: false,
  _glideIntentBlend: 0,
})

/** Where the clip holds its wings for a glide, as a share of its length. */
const GLIDE_POSE = 0.39

/** Moves the wings by `dt` seconds. `banked` and `speed` are 0 to 1. The dove doesn't glide through a hard turn. */
export function moveWings(wings: DoveWings, beat: AnimationAction, banked: number, speed: number, dt: number): void {
  choosePhase(wings, banked, dt)
  const wish = wings._isGlidePhase ? mix(1, 0.2, smoothstep(0.2, 0.5, banked)) : 0
  const wantsToGlide = wish > 0.001
  if (wantsToGlide && !wings._wasGlideIntent) wings._glideOscillation = 0
  wings._wasGlideIntent = wantsToGlide
  wings._glideIntentBlend = mix(wings._glideIntentBlend, Number(wantsToGlide), (wantsToGlide ? 14 : 7) * dt)
  if (!wantsToGlide && wings._glideIntentBlend < 0.005) wings._glideIntentBlend = 0
  wings._glideAmount = mix(wings._glideAmount, wish, (wish > 0.5 ? 2.5 : 4) * dt)

  const pace = 1.3 + Math.abs(speed - 0.5)
  if (wings._glideAmount > 0.01 || wantsToGlide) holdWings(wings, beat, pace, dt)
  else beat.timeScale = mix(beat.timeScale, pace, 6.5 * dt)
}

function choosePhase(wings: DoveWings, banked: number, dt: number): void {
  if (banked >= 0.5) {
    wings._isGlidePhase = false
    wings._cycleTime = 0
    return
  }
  wings._cycleTime += dt
  const length = wings._isGlidePhase ? wings._nextGlideDuration : wings._nextFlapDuration
  if (wings._cycleTime < length) return
  wings._cycleTime -= length
  wings._isGlidePhase = !wings._isGlidePhase
  if (wings._isGlidePhase) wings._nextGlideDuration = randomGlide()
  else wings._nextFlapDuration = randomFlap()
}

/** Eases the animation to its gliding pose, in which the wings still tremble a little. */
function holdWings(wings: DoveWings, beat: AnimationAction, pace: number, dt: number): void {
  const { _glideAmount: amount, _glideIntentBlend: intent } = wings
  const { duration } = beat.getClip()
  wings._glideOscillation += dt
  const tremble = 0.01 * Math.sin(8.6 * wings._glideOscillation) * smoothstep(0.25, 0.9, amount)
  const around = (share: number) => share - Math.floor(share + 0.5) // the shorter way through the looping clip
  const away = clamp(around(GLIDE_POSE + tremble - beat.time / duration), -0.28, 0.28) * duration
  const hold = mix(amount, Math.max(amount, 0.55), intent)
  beat.time = (beat.time + away * (1 - Math.exp(-14 * hold * dt)) + duration) % duration
  beat.timeScale = mix(beat.timeScale, mix(pace, 0.41, mix(amount, Math.max(amount, 0.95), intent)), 12 * dt)
}
