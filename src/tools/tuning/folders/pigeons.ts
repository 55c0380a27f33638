/*
 * Describes the controls for the player's bird, its trail and the other pigeons as plain data. Row
 * paths are relative to the folder's `at`, so `scale` is `npc.scale` in one folder and
 * `pigeon.scale` in another. Numbers after a path are the lowest value, the highest value and the
 * step. What a change does is decided by the accessor behind the path, not here.
 */
import type { Folder } from '../../panel'

/**
 * Lower and upper ends are separate sliders with overlapping ranges: Count Min goes up to 50 and
 * Count Max down to 1, so whoever moves them keeps each pair in order.
 */
export const npcPigeons: Folder = {
  title: '🐦 NPC Pigeons',
  at: 'npc',
  rows: [
    ['Scale', 'scale', 1, 30, 0.5],
    ['Count Min', 'countMin', 1, 50, 1],
    ['Count Max', 'countMax', 1, 100, 1],
    ['Height Min', 'heightMin', 20, 200, 5],
    ['Height Max', 'heightMax', 20, 300, 5],
    ['Speed Min', 'speedMin', 1, 60, 1],
    ['Speed Max', 'speedMax', 1, 100, 1],
  ],
}

/**
 * Durations are in seconds. Until one is changed, the flight draws its own; after that, random
 * values between Min and Max are used for that phase.
 */
export const playerGlide: Folder = {
  title: 'Player Glide Cycle',
  at: 'playerGlide',
  isOpen: true,
  rows: [
    ['Lock Glide On', 'lockGlide'],
    ['Flap Dur Min', 'flapDurationMin', 0.3, 5, 0.1],
    ['Flap Dur Max', 'flapDurationMax', 0.5, 8, 0.1],
    ['Glide Dur Min', 'glideDurationMin', 0.1, 3, 0.1],
    ['Glide Dur Max', 'glideDurationMax', 0.2, 5, 0.1],
    ['Rest Position', 'restFraction', 0, 1, 0.01],
    ['Glide TimeScale', 'glideTimeScale', 0, 0.5, 0.01],
    ['Osc Speed', 'oscillationSpeed', 0.1, 30, 0.1],
    ['Osc Amount', 'oscillationAmount', 0, 0.2, 0.005],
    ['Glide Enter', 'enterSpeed', 0.5, 10, 0.5],
    ['Glide Exit', 'exitSpeed', 0.5, 10, 0.5],
    ['Speed Thresh', 'speedThreshold', 0.1, 1, 0.05],
    ['Turn Thresh', 'turnThreshold', 0.1, 1, 0.05],
    ['Hard Turn Thresh', 'hardTurnThreshold', 0.1, 1, 0.05],
    ['Soft Turn Blend', 'softTurnThreshold', 0, 1, 0.01],
    ['Hard Turn Glide', 'maxHardTurnGlide', 0, 1, 0.01],
  ],
}

/**
 * The range begins at 1, so the slider can't produce a factor that slows anything down.
 */
export const speedControls: Folder = {
  title: '🚀 Speed Controls',
  at: 'speedSettings',
  isOpen: true,
  rows: [['Speed Multiplier', 'multiplier', 1, 10, 0.5]],
}

/**
 * Rotation is in degrees and converted when written, but the tilt is in radians: 0.5 is about 29
 * degrees. Height is the same value as Pigeon Flight Height in the ground folder.
 */
export const pigeonControls: Folder = {
  title: 'Pigeon Controls',
  at: 'pigeon',
  isOpen: true,
  rows: [
    ['Rotation Y (deg)', 'rotationY', -180, 180, 1],
    ['Height (Y)', 'height', 50, 300, 1],
    ['Scale', 'scale', 0.5, 3, 0.1],
    ['Base Forward Tilt', 'baseForwardTilt', -0.5, 0.5, 0.01],
  ],
}

/**
 * Rows without a range depend on the type of the value: the skin is a boolean, the colours are
 * text such as `#102030`.
 */
export const pigeonAppearance: Folder = {
  title: 'Pigeon Appearance',
  at: 'pigeonAppearance',
  isOpen: true,
  rows: [
    ['Swallow Blue Skin', 'swallowBlue'],
    ['Base Color', 'baseColor'],
    ['Roughness', 'roughness', 0, 1, 0.01],
    ['Metalness', 'metalness', 0, 1, 0.01],
    ['Emissive Color', 'emissiveColor'],
    ['Emissive Intensity', 'emissiveIntensity', 0, 1, 0.01],
  ],
}

/**
 * The offsets go straight into the trail constants, while the other four pass through the trail
 * manager. Segments are a count, hence the step of 1.
 */
export const trail: Folder = {
  title: 'Trail',
  at: 'trail',
  isOpen: true,
  rows: [
    ['Y Offset (Up/Down)', 'yOffset', -10, 10, 0.5],
    ['Backward Offset', 'backwardOffset', 0, 30, 0.5],
    ['Radius Scale', 'radiusScale', 0.3, 1.4, 0.01],
    ['Radial Segments', 'radialSegments', 3, 14, 1],
    ['Wing Radius Ratio', 'wingRadiusRatio', 0.4, 1, 0.01],
    ['Min Point Spacing', 'minPointSpacing', 0, 1, 0.01],
  ],
}

/**
 * These names must also stand in the `WING` list of the settings, which creates the accessors. A
 * new wing parameter needs an entry in both places.
 */
export const npcWings: Folder = {
  title: 'NPC Wing Animation',
  at: 'wing',
  rows: [
    ['Flap Speed', 'flapSpeed', 5, 35, 0.5],
    ['Flap Amount', 'flapAmount', 0.1, 2, 0.05],
    ['Wing Threshold', 'wingThreshold', 0.001, 0.1, 0.001],
    ['Pivot Offset', 'pivotOffset', 0, 0.1, 0.005],
    ['Flap Direction', 'flapDirection', -1, 1, 0.1],
    ['Wing Asymmetry', 'wingAsymmetry', 0.5, 1, 0.01],
    ['Downstroke Sharpness', 'downstrokeSharpness', 0.2, 2, 0.05],
    ['Upstroke Sharpness', 'upstrokeSharpness', 0.2, 2, 0.05],
    ['Secondary Bend (mid-wing)', 'secondaryBendAmount', 0, 0.1, 0.005],
    ['Upstroke Amplitude', 'upstrokeAmplitude', 0, 2, 0.05],
    ['Downstroke Amplitude', 'downstrokeAmplitude', 0, 2, 0.05],
    ['Flick Intensity', 'flickIntensity', 0, 0.3, 0.01],
    ['Apex Flick Intensity', 'apexFlickIntensity', 0, 0.2, 0.01],
    ['Tip Amplitude Boost', 'tipAmplitudeBoost', 0, 1.5, 0.05],
    ['Wing Bend Location', 'wingTMultiplier', 4, 20, 0.5],
    ['Wave Delay', 'waveDelayMultiplier', 0, 2, 0.05],
    ['Sweep Intensity', 'sweepIntensity', 0, 0.05, 0.001],
    ['Twist Intensity', 'twistIntensity', 0, 0.1, 0.005],
  ],
}
