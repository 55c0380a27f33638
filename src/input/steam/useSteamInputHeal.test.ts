import { expect, it } from 'vitest'
import type { SteamInputRecord } from '@/host/steam'
import { isSteamPadUsed } from './useSteamInputHeal'

it.each([
  ['a button', { connected: true, select: true }, true],
  ['a stick', { connected: true, move: { x: 0, y: -0.4 } }, true],
  ['a trigger', { connected: true, brake: 0.5 }, true],
  ['a resting hand', { connected: true, look: { x: 0.2, y: 0.1 }, rightTrigger: 0.1 }, false],
  ['a controller that is gone', { connected: false, select: true }, false],
])('detects the use of a controller: %s', (_what, record, isUsed) => {
  expect(isSteamPadUsed(record as unknown as SteamInputRecord)).toBe(isUsed)
})
