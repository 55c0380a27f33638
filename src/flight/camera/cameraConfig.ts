import type { Vector3Like } from 'three'
import type { LookLimits } from '@/input/lookAround'

/** Lengths are world units, angles radians, fields of view degrees, `…Speed` and `smoothing` rates per second. */
export const defaultCameraConfig = () => ({
  followSpeed: 3,
  lookSpeed: 3.5,
  distance: 57, // length of the base offset
  baseOffset: { x: 0, y: 29, z: -44 } as Vector3Like, // turns with the bird
  lookOffset: { x: 0, y: 11, z: 0 } as Vector3Like, // does not
  lookAhead: { enabled: false, distance: 6, speedScale: 0, maxDistance: 60 } as LookAhead,
  /** Swings to the outside of a turn. */
  turnResponse: {
    enabled: true,
    maxSideOffset: 38,
    offsetSpeed: 2,
    returnSpeed: 1.2,
    velocityInfluence: 15, // bird speed of the full swing
    angularThreshold: 0.1, // radians per second
  },
  prediction: {
    enabled: true,
    positionLookahead: 1.1, // s
    rotationLookahead: 0.7, // s
    smoothing: 0.85, // only kept for the tuning console
  },
  heightResponse: { enabled: true, maxHeightBoost: 3, speedThreshold: 20, heightSpeed: 2 },
  /** Shares kept each frame. */
  damping: { positionDamping: 0.95, rotationDamping: 0.92, velocityDamping: 0.9 },
  slowDownEffect: { enabled: true, heightBoost: 25, fovReduction: 5, transitionSpeed: 1 },
  /** Free look while the bird brakes. */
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
    dutchAngleScale: 0.21, // roll at full bank
    heightDipScale: 4.3, // per radian of bank
    idleBreathe: 1,
    fovBreathing: 4.5, // per radian of bank
    speedFade: false,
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
  /** Goes up and down with the bird in its band. */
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
  /** Pointer or right stick turn the view around the flying bird. */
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
    eyeHeight: 6, // above the roof
    forwardNudge: 0.5, // towards the edge
    keyTurnSpeed: 2.2,
    mouseLookSensitivity: 0.0022, // radians per pixel
    stickTurnSpeed: 2.6,
    stickPitchSpeed: 1.9,
    maxPitch: 1.2, // up
    minPitch: -0.15, // down
    lookDeadzone: 0.04, // only kept for the tuning console
    lookFollow: 26,
    idleSway: 0.025,
    invertX: false,
    invertY: false,
    moveSpeed: 3,
    enterDuration: 1.1, // s
    fovSpeed: 3,
  },
})

/** These two are replaced whole, so any of their fields may be missing. */
export interface LookAhead {
  enabled?: boolean
  distance?: number
  speedScale?: number
  maxDistance?: number
}
export interface BankEffect {
  dutchAngleScale?: number
  heightDipScale?: number
  idleBreathe?: number
  fovBreathing?: number
  speedFade?: boolean
}

export type CameraConfig = ReturnType<typeof defaultCameraConfig>

/** A record laid over the defaults. `maxVertical` stands for both vertical limits that are not given. */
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
