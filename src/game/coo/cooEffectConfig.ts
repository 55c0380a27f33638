/**
 * Settings of how a coo looks, flies and grows, for all birds. The tuning console changes them while a game runs, so
 * read a value where you use it and keep no copy. Changes to the shape of rings need `rebuildRings`.
 *
 * Lengths are world units, times seconds, angles radians. A coo's progress runs from 0 to 1 over its duration.
 */
export const cooEffectConfig = {
  duration: 2.1, // seconds that a coo lasts; also the least time between two coos

  // Where a coo begins
  headAnchorLocal: { x: 0, y: 2.9, z: 5.4 }, // position of the beak in the bird's model
  headAnchorYSpeedBoost: 0.6, // added to the height at full speed
  headForwardOffset: 0,
  headForwardOffsetSpeedBoost: 0.15,
  headForwardOffsetStraightBoost: 0.2, // added while the bird flies straight
  forwardPitchInfluence: 0.15, // share of the head's pitch that the forward offset follows
  forwardPitchInfluenceMouseBoost: 0.55,
  worldUpOffset: 0.75,
  worldUpOffsetSpeedBoost: 1.1,

  // How a coo flies
  alwaysProjectile: true, // if false, a coo in a turn stays at the beak
  aimLead: 0.25, // seconds of the bird's turn by which a coo is aimed ahead
  turnDeadZone: 0, // radians a second
  turnDeadZoneRamp: 0.05,
  turnInherit: 1, // share of the bird's turn that the coo continues
  turnInheritDecay: 0.45,

  // Rings
  ringMinCount: 3, // rings of a coo without seeds
  ringCount: 5, // rings of a coo at full strength
  ringSegments: 64,
  ringJitter: 0.2,
  ringGapProbability: 0.06, // probability that a segment of a ring is left out
  ringThicknessBase: 0.002,
  ringThicknessVariation: 1,
  ringSpread: 1,
  coneMinLatitude: 0.05, // in quarter turns
  coneMaxLatitude: 0.82,
  ringBaseOpacity: 1,
  ringFadeInStaggerMax: 0.2, // progress of the coo between the starts of two rings, without seeds
  ringFadeInStaggerMin: 0.12,
  ringMaxForwardZ: 95,
  ringPullbackFactor: 0.5, // share of the coo's own travel by which rings are held back
  ringDropY: 1,
  dashCount: 24,
  dashRatio: 0.3, // share of a dashed ring that is drawn
  dashFadeRadiusT: 0.5, // strength of a coo (0 to 1) from which its rings aren't dashed

  // Planes of light, the old look of a coo. The scale of the first one also says how far a coo is heard.
  legacyCooEnabled: false,
  legacyCooOpacity: 0.2,
  planeCount: 3,
  planeSize: 5,
  scaleFactors: [1.5, 1, 0.4], // scales of the planes before the first frame
  baseScaleOffset: 0.1,
  maxScales: [7, 5, 2.5],
  zPositions: [20, 12, 0],
  pulseSpeedBase: 3, // radians a second
  pulseSpeedIncrement: 0.5,
  pulseAmountBase: 0.03,
  pulseAmountDecrement: 0.005,
  planeRotationSpeed: 0.1,
  baseMaxOpacity: 0.5,
  fadeInDelayMultiplier: 0.25,
  individualFadeTime: 0.25,
  fadeOutStart: 0.65, // progress of the coo
  fadeOutDuration: 0.6,
  fadeOutPower: 0.6,
  bloomThreshold: 2.1, // strength of a coo from which it glows more
  bloomOpacityBoost: 0.2,
  bloomEmissiveBoost: 0.8,
  emissiveColors: [
    { r: 1, g: 1, b: 1.2 },
    { r: 0.95, g: 0.95, b: 1.15 },
    { r: 0.9, g: 0.9, b: 1.1 },
  ],
  emissiveMultiplier: 0.5,
  textureSize: 256, // pixels
  /** Colour stops of each plane: position, red, green, blue (0 to 255), alpha. */
  planeGradients: [
    [
      [0, 255, 255, 255, 0.9],
      [0.25, 230, 230, 240, 0.7],
      [0.5, 200, 200, 210, 0.45],
      [0.65, 155, 155, 160, 0.3],
      [0.78, 130, 130, 135, 0.2],
      [0.88, 115, 115, 120, 0.1],
      [1, 100, 100, 105, 0],
    ],
    [
      [0, 255, 255, 255, 1],
      [0.2, 245, 245, 250, 0.95],
      [0.42, 210, 210, 218, 0.7],
      [0.58, 150, 150, 155, 0.4],
      [0.7, 120, 120, 125, 0.3],
      [0.82, 105, 105, 110, 0.15],
      [1, 90, 90, 95, 0],
    ],
    [
      [0, 255, 255, 255, 1],
      [0.15, 250, 250, 253, 0.95],
      [0.32, 230, 228, 235, 0.8],
      [0.48, 165, 163, 168, 0.5],
      [0.6, 120, 118, 123, 0.3],
      [0.72, 100, 100, 105, 0.18],
      [0.82, 90, 90, 95, 0.07],
      [1, 80, 80, 85, 0],
    ],
  ],

  // Values that the tuning console shows and nothing reads
  initialScaleBase: 0.2,
  initialScaleIncrement: 0.3,
  emissiveIntensity: 2,
  maxOpacityBase: 0.6,
  maxOpacityPower: 0.6,
  rotationSpeed: 0.2,
  coneHemisphereRadius: 1.35,
}
