import type { Vector3 } from 'three'
import { clamp } from '@/core/maths'
import type { Letters, Type } from './Lettering'
import type { NameBounds, Spot } from './streetNames'

export type LabelKind = 'street' | 'area' | 'landmark'

/** What shall be written, and where. */
export interface LabelPlan {
  readonly kind: LabelKind
  /** In the player's language. */
  text(): string
  /** A landmark's discovery key; else the name without what it shares with others. */
  readonly key: string
  readonly place: Spot
  /** Along which the letters run on the ground. */
  readonly angle: number
  /** Of a street. */
  readonly bounds?: NameBounds
}

/** A name in the city. Heights are the world's while the city is not raised. */
export interface Label extends LabelPlan {
  letters: Letters
  /** Its own middle. */
  x: number
  y: number
  z: number
  /** The height of the ground there. */
  readonly ground: number
  /** Its height while nothing is known of what stands there. */
  readonly rest: number
  /** A landmark's pole, from a quarter of the sign below its middle. */
  pole: number
  readonly fadeSpeed: number
  /** Rises to 1 from its first moment on. */
  presence: number
  /** From the eye. */
  distance: number
  /** What is seen of it now. */
  opacity: number
  /** The angle, or half a turn more: whoever looks reads it upright. */
  turn: number
}

/** How each kind is written. `size` is the height of its letters in the world. */
export const TYPES: Record<LabelKind, Type & { size: number }> = {
  street: { weight: 800, spacing: 4 / 60, size: 7.875 },
  area: { weight: 900, spacing: 20 / 96, size: 26.25 },
  landmark: { weight: 700, spacing: 0, size: 5.5125 },
}

/** World heights: of the ground, and of that from which distances count and signs hang a little below. */
const GROUND = -300
const REFERENCE = -150

export function createLabel(plan: LabelPlan, letters: Letters, hill: number): Label {
  const { kind, place, angle } = plan
  const y = kind === 'landmark' ? REFERENCE - 60 * (0.35 + 0.25 * Math.random()) : GROUND + 3
  return {
    ...plan,
    letters,
    x: place.x,
    y: y + hill,
    z: place.z,
    ground: GROUND + hill,
    rest: y + hill,
    pole: 0,
    fadeSpeed: 0.008 + 0.004 * Math.random(),
    presence: 0,
    distance: 0,
    opacity: 0,
    turn: angle,
  }
}

/** How far each kind is seen, and from where on it fades. World units. */
const SIGHT: Record<LabelKind, { from: number; to: number }> = {
  street: { from: 900, to: 2000 },
  area: { from: 1500, to: 2200 },
  landmark: { from: 900, to: 1200 },
}
/** Whoever flies over a quarter's name doesn't see it turn. */
const STEADY = 700

/** How clearly a label is seen, and from which side. `lift` is the city's. */
export function updateLabel(label: Label, eye: Vector3, lift: number): void {
  const { kind, place, angle } = label
  const { from, to } = SIGHT[kind]
  const dx = eye.x - place.x
  const dy = eye.y - lift - REFERENCE
  const dz = eye.z - place.z
  const aside = Math.sqrt(dx * dx + dz * dz)
  label.distance = Math.sqrt(aside * aside + dy * dy)
  label.opacity = 0
  if (label.distance > to) return
  label.presence = Math.min(1, label.presence + label.fadeSpeed)
  const slope = (eye.y - lift - label.y) / Math.max(aside, 1)
  const fromAbove = kind === 'area' ? clamp((slope - 0.25) / 0.3, 0, 1) : 1
  label.opacity = label.presence * Math.min(1, (to - label.distance) / (to - from)) * fromAbove
  if (kind === 'landmark' || (kind === 'area' && aside < STEADY)) return
  const isUpsideDown = -Math.sin(angle) * dx - Math.cos(angle) * dz > 0
  label.turn = isUpsideDown ? angle + Math.PI : angle
}
