import type { AmbientType } from '@/core/cities/types'
import { type Rgb, rgb } from '@/core/cities/values'

export interface AmbientPreset {
  /** Particles at density 1. */
  count: number
  sizeBase: number // m
  fallSpeed: number // m/s, on average
  /** How far they sway. */
  driftAmt: number // m
  /** They fill a square box around the camera, this far to each side. */
  boxSize: number // m
  ceilingY: number
  floorY: number
  baseOpacity: number
  colorA: Rgb
  colorB: Rgb
  colorMix: number
  shape: ParticleShape
}

/** How a particle is drawn: as a sheaf of so many, the last of which keep to the middle of the box. */
export interface ParticleShape {
  id: number
  sheaf: number
  /** Of the box, for the last. */
  closeness: number
  /** Of the preset's size and opacity. */
  size: number
  opacity: number
  /** Wider than high. */
  stretch: number
}

const LEAF = { id: 0, sheaf: 12, closeness: 0.1, size: 0.12, stretch: 0.8, opacity: 3 }
const FLAKE = { id: 1, sheaf: 32, closeness: 0.08, size: 0.2, stretch: 1, opacity: 3.6 }
const HAZE = { id: 2, sheaf: 1, closeness: 1, size: 2.5, stretch: 3, opacity: 6 }
const STREAK = { id: 3, sheaf: 12, closeness: 0.1, size: 1, stretch: 0.15, opacity: 3 }

/** What may hang in the air of a city. */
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
