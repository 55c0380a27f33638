/**
 * The default keys of every action, by position on the keyboard and not by the character printed there. The order
 * counts: a key that two actions claim belongs to the later one.
 */
export const DEFAULT_KEY_BINDINGS = {
  coo: ['Space'],
  land: ['KeyF'],
  turnLeft: ['KeyA', 'ArrowLeft'],
  turnRight: ['KeyD', 'ArrowRight'],
  forward: ['KeyW'],
  backward: ['KeyS'],
  climb: ['ArrowUp', 'KeyE'],
  descend: ['ArrowDown', 'KeyQ'],
  pause: ['Escape', 'KeyM'],
  toggleAutoplay: ['KeyP'],
  toggleLabels: ['KeyL'],
  toggleUI: [],
} as const satisfies Record<string, readonly string[]>

export type KeyAction = keyof typeof DEFAULT_KEY_BINDINGS
export type KeyBindings = Record<KeyAction, readonly string[]>

/** Actions whose keys the player can change, in the order of the settings screen. */
export const REBINDABLE_ACTIONS = [
  'forward',
  'backward',
  'turnLeft',
  'turnRight',
  'climb',
  'descend',
  'coo',
  'land',
  'toggleUI',
] as const satisfies readonly KeyAction[]

export const UNBINDABLE_CODES: ReadonlySet<string> = new Set([
  'Escape',
  'ControlLeft',
  'ControlRight',
  'AltLeft',
  'AltRight',
  'ShiftLeft',
  'ShiftRight',
  'MetaLeft',
  'MetaRight',
])

export function isBindableCode(code: string): boolean {
  return code !== '' && !UNBINDABLE_CODES.has(code)
}

/** The player's own keys, and the default ones of all other actions. An action with an empty list has no key. */
export function effectiveKeyBindings(own: Partial<KeyBindings> | null | undefined): KeyBindings {
  return { ...DEFAULT_KEY_BINDINGS, ...own }
}

const GLYPHS: Record<string, string> = {
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
  Space: '␣',
  Enter: '⏎',
  Tab: '⇥',
  Backspace: '⌫',
  CapsLock: 'Caps',
  Minus: '-',
  Equal: '=',
  BracketLeft: '[',
  BracketRight: ']',
  Backslash: '\\',
  Semicolon: ';',
  Quote: "'",
  Comma: ',',
  Period: '.',
  Slash: '/',
  Backquote: '`',
}

/** A short label for a key of an American keyboard. `keyboardLayoutLabel` has those of the player's own keyboard. */
export function keyCodeGlyph(code: string | null | undefined): string {
  if (!code) return ''
  return GLYPHS[code] ?? code.replace(/^(Key|Digit)/, '').replace(/^Numpad/, 'Num ')
}
