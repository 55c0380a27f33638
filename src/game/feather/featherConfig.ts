/** The guiding feather: when it is offered, and how it flies. Read at every use; the tuning console writes into it. */
export const FEATHER_CLUE_CONFIG = {
  // None in the first minutes of play, nor so soon after the last one.
  eligibleAfterMinutes: 10,
  cooldownMinutes: 12,
  rollIntervalSeconds: 30,
  rollChance: 0.1,
  /** Sooner if only the soulmate is left nearby. */
  rescueCooldownMinutes: 4,

  // Seconds
  duration: 6,
  fadeInTime: 0.5,
  /** Share of the duration after which it flies off. */
  fadeOutStart: 0.55,

  // Metres ahead of the bird and above it, as it appears and as it hovers
  approachDistance: 90,
  holdDistance: 16,
  approachHeight: 26,
  holdHeight: 4,
  followLag: 1.6,

  // Metres, times a second, radians
  swayAmp: 5,
  swayFreq: 0.5,
  bobAmp: 1.6,
  pitchAmp: 0.45,
  bankAmp: 0.9,
  spinAmp: 0.5,
  scale: 1,
}
