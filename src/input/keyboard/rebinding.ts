import {
  DEFAULT_KEY_BINDINGS,
  effectiveKeyBindings,
  isBindableCode,
  type KeyBindings,
  REBINDABLE_ACTIONS,
} from './keyBindings'

export type RebindableAction = (typeof REBINDABLE_ACTIONS)[number]

/** One of an action's two keys. */
export interface KeySlot {
  action: RebindableAction
  slot: 0 | 1
}

const { pause, toggleAutoplay, toggleLabels } = DEFAULT_KEY_BINDINGS
const TAKEN: readonly string[] = [...pause, ...toggleAutoplay, ...toggleLabels]

/**
 * Gives an action a new key, and its old key to the action that had the new one. Returns the keys of all rebindable
 * actions, or null if nothing changes.
 */
export function rebind(
  own: Partial<KeyBindings>,
  { action, slot }: KeySlot,
  code: string,
): Record<RebindableAction, string[]> | null {
  if (!isBindableCode(code) || TAKEN.includes(code)) return null
  const current = effectiveKeyBindings(own)
  const keys = REBINDABLE_ACTIONS.map((name) => ({ name, codes: [...current[name]] as (string | undefined)[] }))
  const wish = keys.find(({ name }) => name === action)?.codes ?? []
  const before = wish[slot]
  if (before === code) return null
  const owner = keys.find(({ codes }) => codes.includes(code))
  if (owner) owner.codes[owner.codes.indexOf(code)] = before
  wish[slot] = code
  const isThere = (key: string | undefined) => key !== undefined
  return Object.fromEntries(keys.map(({ name, codes }) => [name, codes.filter(isThere)])) as Record<
    RebindableAction,
    string[]
  >
}
