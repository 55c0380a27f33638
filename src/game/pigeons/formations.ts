import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { Flat, FormationMode, Pigeon } from './Pigeon'

/** Starts a formation of a leader and its neighbours, the nearest first. */
export function startFormation(leader: Pigeon, neighbors: readonly Pigeon[]): void {
  const { V_MAX_SIZE, CIRCLE_MAX_SIZE, MIN_DURATION, MAX_DURATION } = GameConstants.FLOCKING.FORMATION
  const mode: FormationMode = Math.random() < 0.6 ? 'v-formation' : 'circling'
  const size = mode === 'v-formation' ? V_MAX_SIZE : CIRCLE_MAX_SIZE
  const lead = leader.userData
  lead.formationMode = mode
  lead.formationTimer = 0
  lead.formationDuration = MathUtils.randFloat(MIN_DURATION, MAX_DURATION)
  for (const pigeon of neighbors) {
    const slot = lead.formationFollowers.length + 1
    if (slot >= size) return
    const follower = pigeon.userData
    if (!follower.isFlocker || follower.formationMode || follower.isHit) continue
    follower.formationMode = mode
    follower.formationLeader = leader
    follower.formationSlot = slot
    Object.assign(follower.formationOffset, calculateFormationOffset(mode, slot))
    lead.formationFollowers.push(pigeon)
  }
}

/** Position of a slot as seen by the leader: x to its left, z ahead. */
export function calculateFormationOffset(mode: FormationMode, slot: number): Flat {
  const { V_ANGLE, V_SPACING, CIRCLE_RADIUS, CIRCLE_MAX_SIZE } = GameConstants.FLOCKING.FORMATION
  if (mode === 'circling') {
    const angle = (slot / CIRCLE_MAX_SIZE) * 2 * Math.PI
    return { x: CIRCLE_RADIUS * Math.cos(angle), z: CIRCLE_RADIUS * Math.sin(angle) }
  }
  const side = slot % 2 === 0 ? 1 : -1
  const distance = Math.ceil(slot / 2) * V_SPACING
  return { x: side * distance * Math.sin(V_ANGLE), z: -distance * Math.cos(V_ANGLE) }
}

/** Writes the current place of a follower into `point`. A V turns with its leader, a circle turns by itself. */
export function formationPoint({ userData: follower }: Pigeon, leader: Pigeon, point: Flat): Flat {
  const { x, z } = leader.position
  if (follower.formationMode === 'circling') {
    const { CIRCLE_RADIUS, CIRCLE_SPEED, CIRCLE_MAX_SIZE } = GameConstants.FLOCKING.FORMATION
    const angle =
      (follower.formationSlot / CIRCLE_MAX_SIZE) * 2 * Math.PI + leader.userData.formationTimer * CIRCLE_SPEED
    point.x = x + CIRCLE_RADIUS * Math.cos(angle)
    point.z = z + CIRCLE_RADIUS * Math.sin(angle)
    return point
  }
  const { x: left, z: ahead } = follower.formationOffset
  const cos = Math.cos(leader.rotation.y)
  const sin = Math.sin(leader.rotation.y)
  point.x = x + left * cos + ahead * sin
  point.z = z - left * sin + ahead * cos
  return point
}

/** Takes a pigeon out of its formation. If it is the leader, the formation ends. */
export function leaveFormation(pigeon: Pigeon): void {
  const { formationLeader, formationFollowers } = pigeon.userData
  if (formationLeader) {
    const others = formationLeader.userData.formationFollowers
    others.splice(others.indexOf(pigeon), 1)
  }
  for (const follower of formationFollowers) dismiss(follower)
  formationFollowers.length = 0
  dismiss(pigeon)
}

function dismiss({ userData: pigeon }: Pigeon): void {
  pigeon.formationMode = null
  pigeon.formationLeader = null
  pigeon.formationSlot = -1
  pigeon.formationTimer = 0
  pigeon.formationOffset.x = pigeon.formationOffset.z = 0
}
