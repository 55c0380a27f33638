import { onScopeDispose } from 'vue'
import { isSteamBuild } from '@/core/device/platform'
import type { SteamInputRecord } from '@/host/steam'
import { useGameStore } from '@/state/store'
import { SteamInputState } from './SteamInputState'

const LOOK_AGAIN_MS = 250
const MOVED = 0.3 // deflection of a stick or trigger that counts as use
const STICKS = ['move', 'look', 'stick']
const TRIGGERS = ['brake', 'rightTrigger']
const BUTTONS = ['coo', 'pause', 'land', 'climb', 'descend', 'select', 'back', 'up', 'down', 'left', 'right']

/**
 * Switches the gamepad setting to Steam Input when the game runs under Steam and only Steam Input reports the
 * controller's buttons and sticks, not the browser.
 */
export function useSteamInputHeal(): void {
  if (!isSteamBuild()) return
  const store = useGameStore()
  const timer = setInterval(() => {
    if (store.gamepadInputMode === 'steam') return
    const steam = SteamInputState.getInstance()
    steam.start()
    if (!isSteamPadUsed(steam.getCurrentState()) || isBrowserPadUsed()) return
    console.warn('[SteamInputHeal] Only Steam Input hears the controller: switching to it')
    store.setGamepadInputMode('steam')
  }, LOOK_AGAIN_MS)
  onScopeDispose(() => clearInterval(timer))
}

export function isSteamPadUsed(record: SteamInputRecord | null): boolean {
  if (!record?.connected) return false
  const values = record as unknown as Record<string, { x: number; y: number } | number | boolean | undefined>
  return (
    BUTTONS.some((name) => values[name] === true) ||
    TRIGGERS.some((name) => Number(values[name] ?? 0) > MOVED) ||
    STICKS.some((name) => {
      const stick = values[name]
      return typeof stick === 'object' && Math.max(Math.abs(stick.x), Math.abs(stick.y)) > MOVED
    })
  )
}

function isBrowserPadUsed(): boolean {
  try {
    return navigator
      .getGamepads()
      .some((pad) => pad?.buttons.some(({ pressed }) => pressed) || pad?.axes.some((axis) => Math.abs(axis) > MOVED))
  } catch {
    return false
  }
}
