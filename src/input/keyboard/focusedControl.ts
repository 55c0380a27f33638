const matches = (target: unknown, selector: string) => (target as Partial<Element> | null)?.matches?.(selector) === true

/** What a field leaves to those who move between fields. */
const WAYS_OUT = new Set(['ArrowUp', 'ArrowDown', 'Escape'])
/** Keys that press a button, by their place. */
export const PRESS_KEYS: ReadonlySet<string> = new Set(['Enter', 'NumpadEnter', 'Space'])

/** The browser clicks it, at Enter and at the release of Space. */
export const isPressable = (target: unknown): boolean => matches(target, 'button, a[href], summary')

/** The key writes into the field that has the focus, or chooses there. */
export const isTyped = ({ code, target }: KeyboardEvent): boolean =>
  !WAYS_OUT.has(code) && matches(target, 'input:not([type=range]), select, textarea')

/** The key is for the control that has the focus, and for nobody else. */
export const isForControl = (event: KeyboardEvent): boolean =>
  isTyped(event) || (PRESS_KEYS.has(event.code) && isPressable(event.target))
