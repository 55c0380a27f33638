import type { SteamGameplayRecord } from '@/host/steam'
import { normalizeTrigger } from '../gamepad/browserPad'
import type { PadReading } from '../gamepad/padState'
import { normalizeAxis } from '../heldControls'

/** Reads the controller from Steam's record. Steam's y grows away from the player, so every y changes its sign. */
export function readSteamPad(record: SteamGameplayRecord, now: PadReading): void {
  const { move, look, altitude, rightTrigger, brake } = record
  const dive = normalizeAxis(-(altitude?.y ?? 0))
  now.id = ''
  now.stickX = normalizeAxis(move?.x ?? 0)
  now.stickY = normalizeAxis(-(move?.y ?? 0))
  now.lookX = normalizeAxis(look?.x ?? 0)
  now.lookY = normalizeAxis(-(look?.y ?? 0))
  now.climb = record.climb ? 1 : Math.max(normalizeTrigger(rightTrigger), -dive)
  now.descend = record.descend ? 1 : Math.max(normalizeTrigger(brake), dive)
  now.turnLeft = record.turnLeft === true
  now.turnRight = record.turnRight === true
  now.coo = record.coo === true
  now.land = record.land === true
  now.pause = record.pause === true
  now.pressed = now.climb > 0 || now.descend > 0 || now.coo || now.land || now.pause
}
