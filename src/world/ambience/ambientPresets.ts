import type { AmbientType } from '@/core/cities/types'
import { type Rgb, rgb } from '@/core/cities/values'

/** A kind of weather: particles that fall or float around the camera. */
export interface AmbientPreset {
  /** Number of instances at density 1. */
  count: number
  sizeBase: number // m
  fallSpeed: number // m/s, on average
  /** How far particles sway. */
  driftAmt: number // m
  /** Half the width of the square box around the camera that the particles fill. */
  boxSize: number // m
  ceilingY: number
  floorY: number
  baseOpacity: number
  colorA: Rgb
  colorB: Rgb
  colorMix: number
  shape: ParticleShape
}

/** How particles look. Each instance draws several, the last of which stay near the middle of the box. */
export interface ParticleShape {
  id: number
  quadsPerInstance: number
  /** Share of the box within which the last particle of an instance stays. */
  closeness: number
  /** Factor on the preset's `sizeBase`. */
  size: number
  /** Factor on the preset's `baseOpacity`. */
  opacity: number
  /** Width of a particle relative to its height. */
  stretch: number
}

const LEAF = { id: 0, quadsPerInstance: 12, closeness: 0.1, size: 0.12, stretch: 0.8, opacity: 3 }
const FLAKE = { id: 1, quadsPerInstance: 32, closeness: 0.08, size: 0.2, stretch: 1, opacity: 3.6 }
const HAZE = { id: 2, quadsPerInstance: 1, closeness: 1, size: 2.5, stretch: 3, opacity: 6 }
const STREAK = { id: 3, quadsPerInstance: 12, closeness: 0.1, size: 1, stretch: 0.15, opacity: 3 }

/** The kinds of weather that a city can have besides rain. */
export const AMBIENT_PRESETS: Record<AmbientType, AmbientPreset> = {
  leaves: {
    count: 600,
    sizeBase: 6,
    fallSpeed: 8,
    driftAmt: 18,
    boxSize: 700,
    ceilingY: 220,
    floorY: -5,
    baseOpacity: 0.32,
    colorA: rgb(0.78, 0.42, 0.18),
    colorB: rgb(0.92, 0.74, 0.32),
    colorMix: 0.5,
    shape: LEAF,
  },
  snow: {
    count: 1400,
    sizeBase: 3.2,
    fallSpeed: 14,
    driftAmt: 9,
    boxSize: 700,
    ceilingY: 260,
    floorY: -5,
    baseOpacity: 0.22,
    colorA: rgb(0.98, 0.98, 1),
    colorB: rgb(0.9, 0.92, 0.98),
    colorMix: 0.4,
    shape: FLAKE,
  },
  mist: {
    count: 220,
    sizeBase: 22,
    fallSpeed: 1.2,
    driftAmt: 32,
    boxSize: 600,
    ceilingY: 140,
    floorY: 4,
    baseOpacity: 0.06,
    colorA: rgb(0.92, 0.94, 0.97),
    colorB: rgb(0.84, 0.88, 0.92),
    colorMix: 0.5,
    shape: HAZE,
  },
  drizzle: {
    count: 1600,
    sizeBase: 2.4,
    fallSpeed: 65,
    driftAmt: 1.5,
    boxSize: 600,
    ceilingY: 240,
    floorY: -5,
    baseOpacity: 0.18,
    colorA: rgb(0.72, 0.8, 0.95),
    colorB: rgb(0.6, 0.7, 0.92),
    colorMix: 0.5,
    shape: STREAK,
  },
  roseHaze: {
    count: 240,
    sizeBase: 26,
    fallSpeed: 0.9,
    driftAmt: 36,
    boxSize: 600,
    ceilingY: 150,
    floorY: 6,
    baseOpacity: 0.06,
    colorA: rgb(0.98, 0.82, 0.74),
    colorB: rgb(0.92, 0.7, 0.66),
    colorMix: 0.5,
    shape: HAZE,
  },
  neonHaze: {
    count: 260,
    sizeBase: 28,
    fallSpeed: 0.8,
    driftAmt: 40,
    boxSize: 600,
    ceilingY: 160,
    floorY: 6,
    baseOpacity: 0.05,
    colorA: rgb(0.55, 0.7, 0.95),
    colorB: rgb(0.85, 0.6, 0.92),
    colorMix: 0.5,
    shape: HAZE,
  },
}
