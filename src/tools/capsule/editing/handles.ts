import type { DragType } from '../elements/dragging'
import type { CapsuleLook, CapsuleParams } from '../params/capsuleParams'

type Numbers = { [Key in keyof CapsuleParams as CapsuleParams[Key] extends number ? Key : never]: number }
type Key = keyof Numbers

/** Names of the parameters that a drag of an element changes. Depth can only be set in the panel. */
export interface Handle {
  readonly x: Key
  readonly y: Key
  /** Rotation around the vertical axis. */
  readonly turn: Key
  /** Rotation around the horizontal axis. */
  readonly tilt?: Key
  readonly size?: Key
}

const handleOf = (name: 'sign1' | 'sign2' | 'pigeonSilhouette' | 'flyingPigeon'): Handle => ({
  x: `${name}X`,
  y: `${name}Y`,
  turn: `${name}RotY`,
  tilt: `${name}RotX`,
  size: `${name}Scale`,
})

export const HANDLES: Readonly<Record<Exclude<DragType, 'sign'> | 'sign1' | 'sign2', Handle>> = {
  sign1: handleOf('sign1'),
  sign2: handleOf('sign2'),
  pigeonSilhouette: handleOf('pigeonSilhouette'),
  flyingPigeon: handleOf('flyingPigeon'),
  cityscape: {
    x: 'cityscapeX',
    y: 'cityscapeY',
    turn: 'cityscapeRotation',
    tilt: 'cityscapeRotationX',
    size: 'cityscapeScale',
  },
  tree: { x: 'treeX', y: 'treeY', turn: 'treeRotation', size: 'treeScale' },
  pole: { x: 'poleX', y: 'poleY', turn: 'poleRotY' },
  pole2: { x: 'pole2X', y: 'pole2Y', turn: 'pole2RotY' },
}

/** Rotation for each pixel of a drag, radians. */
const TURN_RATE = 0.01
/** Change of size for each pixel of a drag, as a share of the size at its start. */
const SIZE_RATE = 0.005
/** Smallest size after a drag, as a share of the size at its start. */
const SMALLEST = 0.01

// The following functions return the parameters that a drag changes. `start` has the parameters from before the drag,
// `right` and `down` are the pixels that the mouse has moved since then.

export const move = ({ x, y }: Handle, start: Numbers, by: { x: number; y: number }): CapsuleLook => ({
  [x]: start[x] + by.x,
  [y]: start[y] + by.y,
})

export const turn = ({ turn, tilt }: Handle, start: Numbers, right: number, down: number): CapsuleLook => ({
  [turn]: start[turn] + TURN_RATE * right,
  ...(tilt && { [tilt]: start[tilt] + TURN_RATE * down }),
})

export const resize = ({ size }: Handle, start: Numbers, down: number): CapsuleLook =>
  size ? { [size]: start[size] * Math.max(SMALLEST, 1 - SIZE_RATE * down) } : {}
