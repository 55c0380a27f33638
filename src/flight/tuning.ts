/**
 * How the bird flies, as it starts. Every flight has a copy of its own, which the tuning console writes while the game
 * runs. Lengths are world units, speeds units per second, rates per second, angles radians unless a name says Deg.
 * Where a value comes as a pair, Low holds at cruising speed and High from 62 up.
 */

/** How fast the wish to turn and to speed up follows the controls. */
export const controlConfig = {
  rotationAcceleration: 4.5,
  rotationDeceleration: 5.5,
  forwardAcceleration: 2.5,
  forwardDeceleration: 3,
  maxRotationMomentum: 1,
  maxForwardMomentum: 1,
}

export const steering = {
  springK: 52,
  springCLow: 15,
  springCHigh: 20,
  maxBankAngleDeg: 180 / 4.2,
  bankTurnScaleLow: 2.8, // yaw rate the bank gives
  bankTurnScaleHigh: 2.2,
  directTurnScaleLow: 0.15, // yaw rate the controls give at once
  directTurnScaleHigh: 0.3,
  headingLerp: 6.5,
  entryDragScale: 2.5, // speed a held bank costs
  antSpeedFloor: 0.55, // share of the nose leading into a turn that is left at high speed
  directImmediacy: 0.6, // 0: the smoothed wish steers, 1: the raw controls
  turnImpulseGain: 0.18, // kick at the start of a turn
  turnImpulseDecay: 5,
  hoverTurnScale: 0.42, // while braking
}

export const speedFeel = {
  presSmoothRate: 4,
  turnCoupling: 0.35, // how far turning follows the shown speed instead of the smoothed one
  glideBias: 0.6,
  diveGlideFloor: 0.85,
  pulloutFlapBoost: 1.35,
  pulloutDuration: 1.1, // s
}

/** Barrel roll (wind-up, spin, recovery) and wing clap. Durations in seconds. */
export const tricks = {
  rollWindup: 0.12,
  rollDuration: 0.72,
  rollRecovery: 0.4,
  rollFoldInFrac: 0.35, // of the spin: wings tucked from here
  rollFoldOutFrac: 0.6, // of the spin: to here
  rollFoldSpreadFrac: 0.5, // of the recovery: wings open again
  rollSpeedCost: 2,
  rollLateralDrift: 1, // sideways, in units of forward speed
  rollWindupFlapBoost: 1.6,
  rollRecoveryFlapBoost: 1.15,
  rollAnticipationDeg: 9, // first a little the other way
  rollWingFraction: 0.39, // where in its beat the wing rests while tucked
  rollFoldAmount: 1,
  rollPivotX: 0, // model units from its origin
  rollPivotY: 6.6,
  clapDuration: 0.8,
  clapFlapBoost: 1.7,
}

/** How the model hangs on the bird's position. */
export const modelVisual = {
  swingRadiusBase: 1,
  swingRadiusSpeed: 2, // added at top speed
  bankNoseDipLow: 0.05,
  bankNoseDipHigh: 0.03,
  tiltScale: 0.35,
  pitchPivotY: -6.87, // model units
  pitchPivotZ: 3.68,
  forwardDivePitch: Math.PI / 40, // only kept for the tuning console
}

/** The band around the base height in which the bird moves up and down. */
export const altitudeConfig = {
  maxAscentOffset: 10,
  maxDescentOffset: 19,
  pigeonDescentInputMax: 0.86, // vertical input of a full dive
  heightDeadzone: 0.1,
}

export const altitudeFeel = {
  maxDiveDepth: 210, // how far a full swoop raises the city
  rateScale: 1.6,
  windDiveGain: 75, // speed per sin(flow pitch), nose down
  windClimbCost: 0, // nose up
  pitchFlowGain: 0.085,
  pitchMaxDownDeg: 10.5,
  pitchMaxUpDeg: 20,
  pitchSmooth: 7,
  swoopEnterSpeed: 3.2,
  swoopExitSpeed: 2.4,
  actorSwoopReturn: 2.2, // pigeons and seeds catch up with the raised city
  actorSwoopDrift: 0.5, // and follow this share of its lead
  diveNoseDown: 0.2, // only kept for the tuning console
}

/** Birds are drawn smaller close to the roofs. */
export const proximity = { minScale: 0.5, onsetStart: 0.2, onsetEnd: 0.9 }

/** Which roofs a diving bird may land on. */
export const landingConfig = {
  enabled: true,
  // Height of the bird over the roof; below it is negative
  bandBelow: -320,
  bandAbove: 204,
  bandHysteresis: 25, // more at both ends for a roof on offer
  anchorRadius: 130, // around the place that lies so far ahead; nearer ones are below the picture:
  lookAhead: 280,
  ringRadius: 16, // of the mark on the roof
  interval: 0.08, // s between two searches
  minSwoop: 0.1, // 0..1
}

/** How the bird meets buildings: how it looks ahead, bends along walls, and gets free when its way stays blocked. */
export const avoidanceConfig = {
  enabled: true,
  queryRadius: 220,
  // The looks ahead and to both sides, at cruising speed
  lookahead: 66,
  whiskerLookahead: 46,
  whiskerAngle: 0.55,
  birdRadius: 4, // among boxes
  nycBirdRadius: 1, // only kept for the tuning console
  facadeBirdRadius: 1, // among walls
  steerResponsiveness: 7.5,
  maxSteerInput: 0.9,
  forwardProbeWeight: 1,
  whiskerProbeWeight: 0.7,
  stuckTrigger: 0.9, // how blocked the way ahead is, 0..1
  stuckDelay: 0.55, // s
  // Turning along a wall. Head-on is 1 for a bird that flies straight at it
  deflectAssistGain: 3.2,
  deflectProximityRange: 8,
  deflectHeadOnDeadzone: 0.24,
  deflectHeadOnFull: 0.7,
  deflectEscapeRange: 14,
  deflectEscapeStrength: 0.85,
  deflectEngageResponsiveness: 16,
  deflectReleaseResponsiveness: 5,
  deflectSpeedBleed: 0.28, // share lost per frame
  deflectSpeedFloor: 0.62, // of the cruising speed
  deflectContactMinSpeed: 0.06, // of the cruising speed
  headOnStuckThreshold: 0.55,
  lookaheadSpeedScaleMin: 0.6,
  lookaheadSpeedScaleMax: 1.8,
  // Stuck
  fallbackTurnBoost: 0.35,
  fallbackSpeedDampen: 0.85,
  fallbackClimbStrength: 1.1,
  fallbackClimbResponsiveness: 4,
  // How far below its foot and above its top a wall still blocks
  verticalPaddingBelow: 2,
  verticalPaddingAbove: 10, // only kept for the tuning console
  wallClearanceAbove: 4,
  tallWallClearanceAbove: 8,
  tallWallHeight: 120,
  heightfieldClearanceAbove: 4, // only kept for the tuning console
  maxCollisionPushPerFrame: 18,
}

/** Beating and gliding. Rest points and steps are shares of the wing-beat clip. */
export const glide = {
  speedThreshold: 0.65, // share of the speed range below which beating and gliding take turns
  hardTurnThreshold: 0.45,
  maxHardTurnGlide: 0.2,
  turnFlapBoost: 1.4,
  releaseMinSpeed: 0.72, // letting go above this share starts a glide
  releaseBoostDuration: 1, // s
  releaseEnterSpeed: 6,
  enterSpeed: 2.5,
  exitSpeed: 4,
  restFraction: 0.39,
  oscillationSpeed: 8.6,
  oscillationAmount: 0.01,
  restPullFloor: 0.55,
  restPullSpeed: 14,
  maxRestStep: 0.12,
  glideTimeScale: 0.41,
}

/** Any of it may be left out; the two older names give the thresholds of a turn when the newer are missing. */
export type GlideSettings = Partial<typeof glide> & { turnThreshold?: number; softTurnThreshold?: number }
