import { expect, it } from 'vitest'
import { createScreenFlow, type Step } from './screenFlow'

const walk = (isPhone: boolean, steps: string) => {
  const { screen, go } = createScreenFlow('splash', isPhone)
  return (steps.split(' ') as Step[]).map((step) => (go(step) ? screen.value : `(${screen.value})`)).join(' ')
}

it.each([
  ['a game and back', false, 'reveal start open leave clear', 'menu opening game menu (menu)'],
  [
    'on a phone',
    true,
    'reveal start open leave start clear start',
    'menu opening game clearing (clearing) menu opening',
  ],
  ['impatient', false, 'start start open open', 'opening (opening) game (game)'],
  ['gone before the game has loaded', false, 'reveal start leave open', 'menu opening menu (menu)'],
])('%s', (_, isPhone, steps, screens) => expect(walk(isPhone, steps)).toBe(screens))
