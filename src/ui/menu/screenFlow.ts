import { readonly, shallowRef } from 'vue'

/** The screen that fills the window. */
export type Screen =
  | 'splash' // over the start menu, which waits below it
  | 'menu'
  | 'opening' // while the game's code loads
  | 'game'
  | 'clearing' // a phone frees the game's memory before it builds the menu

export type Step = 'reveal' | 'start' | 'open' | 'leave' | 'clear'

/**
 * The next screen for each step. A screen ignores steps that it doesn't list, such as a second start, or a game that
 * loads too late.
 */
const transitions = (isPhone: boolean): Record<Screen, Partial<Record<Step, Screen>>> => ({
  splash: { reveal: 'menu', start: 'opening', leave: 'menu' },
  menu: { start: 'opening', leave: 'menu' },
  opening: { open: 'game', leave: 'menu' },
  game: { leave: isPhone ? 'clearing' : 'menu' },
  clearing: { clear: 'menu' },
})

/** Leads through the screens of the application. `go` returns false if the screen ignores the step. */
export function createScreenFlow(first: Screen, isPhone: boolean) {
  const screen = shallowRef(first)
  const next = transitions(isPhone)
  return {
    screen: readonly(screen),
    go(step: Step): boolean {
      const target = next[screen.value][step]
      if (target) screen.value = target
      return target !== undefined
    },
  }
}
