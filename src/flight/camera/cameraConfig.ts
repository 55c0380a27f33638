import type { Vector3Like } from 'three'
import type { LookLimits } from '@/input/lookAround'

/**
 * The default settings of the camera. Lengths are world units, angles radians, fields of view degrees. Members called
 * `…Speed` or `smoothing` are rates per second.
 */
export const defaultCameraConfig = () => ({
  followSpeed: 3,
  lookSpeed: 3.5,
  distance: 57, // length of baseOffset
  baseOffset: { x: 0, y: 29, z: -44 } as Vector3Like, // position relative to the bird, turns with it
  lookOffset: { x: 0, y: 11, z: 0 } as Vector3Like, // offset from the bird to the point looked at, in world axes
  lookAhead: { enabled: false, distance: 6, speedScale: 0, maxDistance: 60 } as LookAhead,
  /** The camera swings to the outside of a turn. */
  turnResponse: {
    enabled: true,
    maxSideOffset: 38,
    offsetSpeed: 2,
    returnSpeed: 1.2,
    velocityInfluence: 15, // speed of the bird at which the swing is full
    angularThreshold: 0.1, // turn rate of the bird that starts a swing, radians per second
  },
  prediction: {
    enabled: true,
    positionLookahead: 1.1, // how far the position is ahead of the bird's flight, s
    rotationLookahead: 0.7, // how far the point looked at is ahead of the bird's flight, s
    smoothing: 0.85, // has no effect
  },
  heightResponse: { enabled: true, maxHeightBoost: 3, speedThreshold: 20, heightSpeed: 2 },
  /** Share of the old value that each smoothed value keeps per frame. */
  damping: { positionDamping: 0.95, rotationDamping: 0.92, velocityDamping: 0.9 },
  slowDownEffect: { enabled: true, heightBoost: 25, fovReduction: 5, transitionSpeed: 1 },
  /** The player looks around while the bird brakes. */
  lookAround: {
    enabled: true,
    easeInSpeed: 7,
    easeBackSpeed: 3,
    maxHorizontal: Math.PI,
    maxVerticalUp: 1.48,
    maxVerticalDown: 1,
  },
  introZoom: { enabled: true, distanceMultiplier: 1.35, transitionSpeed: 1.2 },
  bankEffect: {
    dutchAngleScale: 0.21, // roll of the horizon at full bank
    heightDipScale: 4.3, // height that the camera loses per radian of bank
    idleBreathe: 1, // strength of the camera's slow drift
    fovBreathing: 4.5, // field of view that is added per radian of bank
    speedFade: false, // whether these effects fade at high speed
  } as BankEffect,
  swoopEffect: {
    fovBoost: 0.35,
    fovEnterSpeed: 10,
    fovExitSpeed: 3,
    pitchDown: 0,
    heightDrop: 0,
    clearanceStart: 0.5,
    clearanceLift: 2,
    dollyAmount: 1,
  },
  /** The deepest part of a swoop, just above the roofs. */
  lowSoar: {
    start: 0.42,
    end: 0.95,
    fovBoost: -0.5,
    fovEnterSpeed: 8,
    fovExitSpeed: 2.6,
    cameraDrop: 0,
    lookLift: 0,
    flattenPitch: 0.8,
  },
  /** The camera goes up and down with the bird in its band. */
  altitudeFollow: {
    enabled: true,
    scale: 1,
    maxUp: 12,
    maxDown: 22,
    smoothing: 6,
    lookRatioUp: 1,
    lookRatioDown: 1,
    descentLookDrop: 0,
    climbLookLift: 0,
  },
  /** Pointer or right stick turn the view while the bird flies on. */
  flightLook: {
    enabled: true,
    maxHorizontal: 1.4,
    maxVerticalUp: 0.62,
    maxVerticalDown: 0.4,
    smoothing: 6,
    /** Looking up lifts the camera and draws it back. */
    upwardAssist: {
      enabled: true,
      inputDeadzone: 0.12,
      maxInput: 0.9,
      pullback: 8,
      heightBoost: 10,
      engageSpeed: 3.5,
      releaseSpeed: 4.8,
      recenterBoost: 1.8,
    },
  },
  /** The view from a roof. */
  perch: {
    eyeHeight: 6, // height of the eye above the roof
    forwardNudge: 0.5, // distance of the eye from the landing point, in the direction of flight
    keyTurnSpeed: 2.2,
    mouseLookSensitivity: 0.0022, // radians per pixel
    stickTurnSpeed: 2.6,
    stickPitchSpeed: 1.9,
    maxPitch: 1.2, // up is positive
    minPitch: -0.15,
    lookDeadzone: 0.04, // has no effect
    lookFollow: 26,
    idleSway: 0.025,
    invertX: false,
    invertY: false,
    moveSpeed: 3,
    enterDuration: 1.1, // time that the camera takes to the roof and back, s
    fovSpeed: 3,
  },
})

/** How far ahead of the bird the camera looks. `applyConfig` replaces the whole record, so any field may be missing. */
export interface LookAhead {
  enabled?: boolean
  distance?: number
  speedScale?: number
  maxDistance?: number
}
/** How the camera reacts to a bank. `applyConfig` replaces the whole record, so any field may be missing. */
export interface BankEffect {
  dutchAngleScale?: number
  heightDipScale?: number
  idleBreathe?: number
  fovBreathing?: number
  speedFade?: boolean
}

export type CameraConfig = ReturnType<typeof defaultCameraConfig>

/** Settings that replace the defaults. `maxVertical` stands for each vertical limit that is not given. */
export type CameraConfigChanges = {
  [Group in keyof CameraConfig]?: CameraConfig[Group] extends number ? number : Partial<CameraConfig[Group]>
} & {
  lookAround?: { maxVertical?: number }
  flightLook?: { maxVertical?: number; upwardAssist?: Partial<CameraConfig['flightLook']['upwardAssist']> }
}

const REPLACED_WHOLE = ['lookAhead', 'bankEffect']

export function mergeCameraConfig(defaults: CameraConfig, changes: CameraConfigChanges): CameraConfig {
  const merged = { ...defaults, ...changes } as CameraConfig
  for (const [name, group] of Object.entries(defaults)) {
    if (typeof group === 'number') continue
    const change = changes[name as keyof CameraConfig] as object | undefined
    const base = change && REPLACED_WHOLE.includes(name) ? {} : group
    Object.assign(merged, { [name]: { ...base, ...change } })
  }
  merged.flightLook.upwardAssist = { ...defaults.flightLook.upwardAssist, ...changes.flightLook?.upwardAssist }
  spreadMaxVertical(merged.lookAround, changes.lookAround)
  spreadMaxVertical(merged.flightLook, changes.flightLook)
  return merged
}

function spreadMaxVertical(limits: LookLimits, changes: Partial<LookLimits> & { maxVertical?: number } = {}): void {
  if (typeof changes.maxVertical !== 'number') return
  limits.maxVerticalUp = changes.maxVerticalUp ?? changes.maxVertical
  limits.maxVerticalDown = changes.maxVerticalDown ?? changes.maxVertical
}
