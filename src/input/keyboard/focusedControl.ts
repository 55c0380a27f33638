const matches = (target: unknown, selector: string) => (target as Partial<Element> | null)?.matches?.(selector) === true

/** Keys that a focused text field or list does not use: they move through the menu or close it. */
const WAYS_OUT = new Set(['ArrowUp', 'ArrowDown', 'Escape'])
/** Keys that press a button, by their place. */
export const PRESS_KEYS: ReadonlySet<string> = new Set(['Enter', 'NumpadEnter', 'Space'])

/** Whether the browser itself clicks this element, when Enter is pressed or Space is released. */
export const isPressable = (target: unknown): boolean => matches(target, 'button, a[href], summary')

/** Whether the key writes into the field that has the focus, or chooses something there. */
export const isTyped = ({ code, target }: KeyboardEvent): boolean =>
  !WAYS_OUT.has(code) && matches(target, 'input:not([type=range]), select, textarea')

/** Whether the key belongs to the control that has the focus. Menus and game must then ignore it. */
export const isForControl = (event: KeyboardEvent): boolean =>
  isTyped(event) || (PRESS_KEYS.has(event.code) && isPressable(event.target))
