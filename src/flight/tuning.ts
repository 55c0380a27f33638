/**
 * The default settings of a flight. Every flight has a copy of its own, which the tuning console changes while the game
 * runs. Lengths are world units, speeds units per second, rates per second, angles radians unless a name says Deg.
 * Of a pair of values, the one named Low holds up to cruising speed and the one named High from speed 62 on.
 */

/** How fast steering and thrust follow the controls. */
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
  bankTurnScaleLow: 2.8, // turn rate that comes from the bank
  bankTurnScaleHigh: 2.2,
  directTurnScaleLow: 0.15, // turn rate that comes directly from the controls
  directTurnScaleHigh: 0.3,
  headingLerp: 6.5,
  entryDragScale: 2.5, // speed that a held bank costs
  antSpeedFloor: 0.55, // how much the nose still leads into a turn at high speed, 0..1
  directImmediacy: 0.6, // 0: smoothed steering turns the bird, 1: the raw controls do
  turnImpulseGain: 0.18, // strength of the kick at the start of a turn
  turnImpulseDecay: 5,
  hoverTurnScale: 0.42, // factor on turns while braking
}

export const speedFeel = {
  presSmoothRate: 4,
  turnCoupling: 0.35, // how much turns depend on the shown speed instead of the bird's own, 0..1
  glideBias: 0.6,
  diveGlideFloor: 0.85,
  pulloutFlapBoost: 1.35,
  pulloutDuration: 1.1, // length of the hard beating after a dive, s
}

/** Barrel roll (wind-up, spin, recovery) and wing clap. Durations in seconds. */
export const tricks = {
  rollWindup: 0.12,
  rollDuration: 0.72,
  rollRecovery: 0.4,
  rollFoldInFrac: 0.35, // share of the spin after which the wings are tucked
  rollFoldOutFrac: 0.6, // share of the spin after which the wings begin to open
  rollFoldSpreadFrac: 0.5, // share of the recovery after which the wings are open
  rollSpeedCost: 2,
  rollLateralDrift: 1, // speed to the side in the middle of the spin, as a share of the forward speed
  rollWindupFlapBoost: 1.6,
  rollRecoveryFlapBoost: 1.15,
  rollAnticipationDeg: 9, // lean to the other side before the spin
  rollWingFraction: 0.39, // point of the wing beat at which tucked wings rest, 0..1
  rollFoldAmount: 1,
  rollPivotX: 0, // axis of the roll, in model units from the model's origin
  rollPivotY: 6.6,
  clapDuration: 0.8,
  clapFlapBoost: 1.7,
}

/** How the model is placed around the bird's position. */
export const modelVisual = {
  swingRadiusBase: 1, // radius of the model's swing in a bank
  swingRadiusSpeed: 2, // extra radius of the model's swing at top speed
  bankNoseDipLow: 0.05,
  bankNoseDipHigh: 0.03,
  tiltScale: 0.35,
  pitchPivotY: -6.87, // point about which the model pitches, in model units
  pitchPivotZ: 3.68,
  forwardDivePitch: Math.PI / 40, // has no effect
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
  windDiveGain: 75, // speed gained in a dive, times the sine of the nose's pitch
  windClimbCost: 0, // speed lost in a climb, times the sine of the nose's pitch
  pitchFlowGain: 0.085,
  pitchMaxDownDeg: 10.5,
  pitchMaxUpDeg: 20,
  pitchSmooth: 7,
  swoopEnterSpeed: 3.2,
  swoopExitSpeed: 2.4,
  actorSwoopReturn: 2.2, // rate at which pigeons and seeds catch up with the raised city
  actorSwoopDrift: 0.5, // share of the city's lead by which pigeons and seeds are lifted
  diveNoseDown: 0.2, // has no effect
}

/** How much smaller birds are drawn close to the roofs. The onset is given as depths of a swoop, 0..1. */
export const proximity = { minScale: 0.5, onsetStart: 0.2, onsetEnd: 0.9 }

/** Which roofs a diving bird may land on. */
export const landingConfig = {
  enabled: true,
  // Allowed heights of the bird over the roof; below the roof is negative
  bandBelow: -320,
  bandAbove: 204,
  bandHysteresis: 25, // widens both ends of the band while a roof is on offer
  anchorRadius: 130, // radius of the search around a point ahead of the bird
  lookAhead: 280, // distance from the bird to the searched area; closer roofs are below the picture
  ringRadius: 16, // radius of the mark on the roof
  interval: 0.08, // time between two searches, s
  minSwoop: 0.1, // depth of a swoop from which roofs are offered, 0..1
}

/**
 * How the bird avoids buildings: how far it looks ahead, turns along walls, and gets free when its way stays blocked.
 */
export const avoidanceConfig = {
  enabled: true,
  queryRadius: 220,
  // How far the bird looks straight ahead and to both sides, at cruising speed
  lookahead: 66,
  whiskerLookahead: 46,
  whiskerAngle: 0.55,
  birdRadius: 4, // radius in a city whose buildings block as boxes
  nycBirdRadius: 1, // has no effect
  facadeBirdRadius: 1, // radius in a city whose buildings block as walls
  steerResponsiveness: 7.5,
  maxSteerInput: 0.9,
  forwardProbeWeight: 1,
  whiskerProbeWeight: 0.7,
  stuckTrigger: 0.9, // how blocked the way ahead must be for the bird to get stuck, 0..1
  stuckDelay: 0.55, // time after which a blocked bird counts as stuck, s
  // Turning along a wall. Head-on is 1 for a bird that flies straight at it
  deflectAssistGain: 3.2,
  deflectProximityRange: 8,
  deflectHeadOnDeadzone: 0.24,
  deflectHeadOnFull: 0.7,
  deflectEscapeRange: 14,
  deflectEscapeStrength: 0.85,
  deflectEngageResponsiveness: 16,
  deflectReleaseResponsiveness: 5,
  deflectSpeedBleed: 0.28, // share of the speed lost per frame close to a wall
  deflectSpeedFloor: 0.62, // lowest speed close to a wall, as a share of the cruising speed
  deflectContactMinSpeed: 0.06, // speed after a head-on contact, as a share of the cruising speed
  headOnStuckThreshold: 0.55,
  lookaheadSpeedScaleMin: 0.6,
  lookaheadSpeedScaleMax: 1.8,
  // What a stuck bird does
  fallbackTurnBoost: 0.35,
  fallbackSpeedDampen: 0.85,
  fallbackClimbStrength: 1.1,
  fallbackClimbResponsiveness: 4,
  // How far a wall still blocks below its foot and above its top
  verticalPaddingBelow: 2,
  verticalPaddingAbove: 10, // has no effect
  wallClearanceAbove: 4,
  tallWallClearanceAbove: 8,
  tallWallHeight: 120,
  heightfieldClearanceAbove: 4, // has no effect
  maxCollisionPushPerFrame: 18,
}

/** When the wings glide, and how. Resting points and steps are shares of the wing-beat clip. */
export const glide = {
  speedThreshold: 0.65, // share of the speed range below which beating and gliding take turns
  hardTurnThreshold: 0.45,
  maxHardTurnGlide: 0.2,
  turnFlapBoost: 1.4,
  releaseMinSpeed: 0.72, // share of the speed range above which the end of a thrust starts a glide
  releaseBoostDuration: 1, // length of the glide that follows a thrust, s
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

/**
 * Settings that replace those of `glide`. `turnThreshold` is an older name of `hardTurnThreshold`; `softTurnThreshold`
 * is the turn from which a glide weakens, by default half of the hard one.
 */
export type GlideSettings = Partial<typeof glide> & { turnThreshold?: number; softTurnThreshold?: number }
