/*
 * Walks the screen flow through lists of steps, with and without the phone's extra screen, and
 * compares the screens along the way.
 */
import { expect, it } from 'vitest'
import { createScreenFlow, type Step } from './screenFlow'

const walk = (isPhone: boolean, steps: string) => {
  const { screen, go } = createScreenFlow('splash', isPhone)
  // An ignored step gives the unchanged screen in brackets, so "menu (menu)" means that the last
  // step did nothing.
  return (steps.split(' ') as Step[]).map((step) => (go(step) ? screen.value : `(${screen.value})`)).join(' ')
}

it.each([
  ['a game and the way back', false, 'reveal start open leave clear', 'menu opening game menu (menu)'],
  [
    'a game on a phone, which clears its memory',
    true,
    'reveal start open leave start clear start',
    'menu opening game clearing (clearing) menu opening',
  ],
  ['a player who starts a game twice', false, 'start start open open', 'opening (opening) game (game)'],
  ['a player who leaves before the game has loaded', false, 'reveal start leave open', 'menu opening menu (menu)'],
])('shows the right screens for %s', (_, isPhone, steps, screens) => expect(walk(isPhone, steps)).toBe(screens))
