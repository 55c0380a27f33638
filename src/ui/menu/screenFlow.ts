import { readonly, shallowRef } from 'vue'

/** What fills the window. */
export type Screen =
  | 'splash' // over the start menu, which waits below it
  | 'menu'
  | 'opening' // the game's code is still on its way
  | 'game'
  | 'clearing' // a phone gets the game's memory back before it builds the menu

export type Step = 'reveal' | 'start' | 'open' | 'leave' | 'clear'

/** Which step leads where. What a screen doesn't list, it ignores: a second start, or a game that loads too late. */
const transitions = (isPhone: boolean): Record<Screen, Partial<Record<Step, Screen>>> => ({
  splash: { reveal: 'menu', start: 'opening', leave: 'menu' },
  menu: { start: 'opening', leave: 'menu' },
  opening: { open: 'game', leave: 'menu' },
  game: { leave: isPhone ? 'clearing' : 'menu' },
  clearing: { clear: 'menu' },
})

/** The way through the application. `go` tells whether the step led anywhere. */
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
