import type { Vector3 } from 'three'
import { clamp } from '@/core/maths'
import type { NameBounds, Spot } from './streetNames'
import type { Letters, Type } from './TextAtlas'

export type LabelKind = 'street' | 'area' | 'landmark'

/** Text and position of a label that is yet to be created. */
export interface LabelPlan {
  readonly kind: LabelKind
  /** The text in the player's language. */
  text(): string
  /** Key of a landmark. For streets and areas it is the normalized name. */
  readonly key: string
  readonly place: Spot
  /** Direction of the text on the ground, in radians. */
  readonly angle: number
  /** The ground that a street's name covers. Only set for streets. */
  readonly bounds?: NameBounds
}

/** A name that is shown in the city. Heights are world heights while no dive raises the city. */
export interface Label extends LabelPlan {
  letters: Letters
  /** Centre of the label. */
  x: number
  y: number
  z: number
  /** Height of the ground below the label. */
  readonly ground: number
  /** Height of the label until the height of its landmark is known. */
  readonly rest: number
  /** Length of the pole below a landmark's sign. It begins a quarter of the sign's height below the centre. */
  pole: number
  readonly fadeSpeed: number
  /** Progress of the fade-in after the label was created, 0 to 1. */
  presence: number
  /** Distance from the camera. */
  distance: number
  /** Current opacity, 0 to 1. */
  opacity: number
  /** `angle`, or half a turn more, so that the text is upright for the camera. */
  turn: number
}

/** Font of each kind of label. `size` is the height of its letters in world units. */
export const TYPES: Record<LabelKind, Type & { size: number }> = {
  street: { weight: 800, spacing: 4 / 60, size: 7.875 },
  area: { weight: 900, spacing: 20 / 96, size: 26.25 },
  landmark: { weight: 700, spacing: 0, size: 5.5125 },
}

const GROUND = -300 // world height of the ground
const REFERENCE = -150 // world height from which distances are measured; signs begin a little below it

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

/** Distances between which each kind of label fades out, in world units. */
const SIGHT: Record<LabelKind, { from: number; to: number }> = {
  street: { from: 900, to: 2000 },
  area: { from: 1500, to: 2200 },
  landmark: { from: 900, to: 1200 },
}
/** The name of an area doesn't turn while the camera is closer than this, seen from above. */
const STEADY = 700

/**
 * Updates opacity and direction of a label for the camera position `eye`. `lift`: how far a dive has raised the city.
 */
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
