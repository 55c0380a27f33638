/*
 * Adds the legs to a bird that is already in its stance. The hip goes through take and follows the
 * body, while the foot stays where the stance puts it, and heel and knee are worked out between
 * them. addLegs must therefore run after the other vertices are posed, or the legs would be moved
 * twice.
 */
import { MathUtils, Vector3 } from 'three'
import { mix } from '@/core/maths'
import { addLimb } from '../limb'
import type { Surface } from '../Surface'
import { onPatch, type Patch } from './atlas'
import { type Foot, type Stance, take } from './Stance'

const AROUND = 16

const toes = [
  { turn: -38, length: 2.4 },
  { turn: 0, length: 3.1 },
  { turn: 36, length: 2.5 },
  { turn: 172, length: 1.5 },
]

/** Adds feathered thighs that come out of the belly, red shanks, and toes with claws. */
export function addLegs(surface: Surface, stance: Stance): void {
  for (const [i, foot] of stance.feet.entries()) addLeg(surface, stance, foot, i === 0 ? 1 : -1)
}

function addLeg(surface: Surface, stance: Stance, { at, turn, lifted }: Foot, side: number): void {
  // At section 6 no joint of the spine or tail has a share, so just the pitch of the body moves
  // the hip.
  const hip = take(stance, new Vector3(side * 1.9, 8.2, 1.2), 6)
  // Raised by the toes' radius at their root, so that they rest on the ground instead of sinking
  // in.
  const sole = new Vector3(side * at[0], at[1] + 0.32, at[2])
  const heel = new Vector3(mix(sole.x, hip.x, 0.35), sole.y + mix(3.1, 2.3, lifted), sole.z - mix(0.9, 1.9, lifted))
  const knee = hip
    .clone()
    .lerp(heel, 0.5)
    .add(new Vector3(0, 0, 0.5))
  limb(surface, 'thigh', [
    [...hip, 1.9],
    [...knee, 1.2],
    [...heel.clone().lerp(knee, 0.2), 0.55],
    [...heel, 0.3],
  ])
  // Starts inside the thigh, a quarter of the way from heel to knee, so no gap shows where the
  // feathers end.
  limb(surface, 'leg', [
    [...heel.clone().lerp(knee, 0.25), 0.3],
    [...heel, 0.4],
    [...heel.clone().lerp(sole, 0.45), 0.3],
    [...sole, 0.36],
    [...sole.clone().add(new Vector3(0, -0.1, 0.15)), 0.1],
  ])
  for (const { turn: spread, length } of toes) {
    // Side mirrors the right foot, and lifting halves the spread: with turn 4, the toe at 36
    // points 40 degrees outward on the ground and 22 in the air.
    const angle = MathUtils.degToRad(side * (turn + spread * mix(1, 0.5, lifted)))
    const drop = lifted * (spread > 90 ? 0.2 : 0.6)
    const point = (along: number, height: number) =>
      new Vector3(Math.sin(angle) * along, height - along * drop, Math.cos(angle) * along).add(sole)
    limb(surface, 'leg', [
      [...point(0, 0), 0.32],
      [...point(length * 0.35, 0.06), 0.25],
      [...point(length * 0.7, -0.06), 0.24],
      [...point(length, -0.1), 0.17],
    ])
    limb(surface, 'claw', [
      [...point(length * 0.92, -0.04), 0.15],
      [...point(length + 0.35, -0.04), 0.11],
      [...point(length + 0.65, -0.24), 0.01],
    ])
  }
}

function limb(surface: Surface, patch: Patch, path: number[][]): void {
  const first = surface.vertices.length
  const rows = 5 * path.length
  addLimb(surface, path, {}, rows, AROUND)
  // Relies on addLimb appending its vertices ring by ring, AROUND to a ring. The slice is a new
  // array of the same vertex objects, so setting uv changes the surface.
  for (const [i, vertex] of surface.vertices.slice(first).entries()) {
    const around = (i % AROUND) / AROUND
    vertex.uv = onPatch(patch, Math.floor(i / AROUND) / (rows - 1), 1 - Math.abs(1 - 2 * around))
  }
}
