/** When a feather shows the way, and how it flies. Read values at every use: the tuning console changes them. */
export const FEATHER_CLUE_CONFIG = {
  eligibleAfterMinutes: 10, // minutes of play before the first feather
  cooldownMinutes: 12, // minutes from one feather to the next
  rollIntervalSeconds: 30, // seconds between two random draws
  rollChance: 0.1, // probability of a feather in a draw
  /** Shorter cooldown beside the soulmate's section if only the soulmate is left there. */
  rescueCooldownMinutes: 4,

  // Durations in seconds
  duration: 6,
  fadeInTime: 0.5,
  /** Share of `duration` after which the feather flies off. */
  fadeOutStart: 0.55,

  // Metres ahead of the bird and above it, when the feather appears and while it hovers
  approachDistance: 90,
  holdDistance: 16,
  approachHeight: 26,
  holdHeight: 4,
  followLag: 1.6,

  // Movement while hovering: amplitudes in metres or radians, frequency per second
  swayAmp: 5,
  swayFreq: 0.5,
  bobAmp: 1.6,
  pitchAmp: 0.45,
  bankAmp: 0.9,
  spinAmp: 0.5,
  scale: 1,
}
