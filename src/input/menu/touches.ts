/**
 * Gives the page the class "touched" from a touch until the next press of a key or mouse button. Meanwhile the focus has
 * no ring, unless a gamepad moves it.
 */
export function noteTouches(): void {
  const { classList } = document.documentElement
  addEventListener('pointerdown', ({ pointerType }) => classList.toggle('touched', pointerType === 'touch'), true)
  addEventListener('keydown', () => classList.remove('touched'), true)
}

export const isTouched = (): boolean => document.documentElement.classList.contains('touched')
