import { expect, it } from 'vitest'
import type { KeyBindings } from './keyBindings'
import { rebind } from './rebinding'

it.each([
  ['two actions swap', {}, 'turnLeft', 0, 'KeyW', { turnLeft: ['KeyW', 'ArrowLeft'], forward: ['KeyA'] }],
  [
    'an empty place takes the key away',
    {},
    'forward',
    1,
    'ArrowLeft',
    { forward: ['KeyW', 'ArrowLeft'], turnLeft: ['KeyA'] },
  ],
  ['an action swaps its own keys', {}, 'climb', 0, 'KeyE', { climb: ['KeyE', 'ArrowUp'] }],
  ['a first key is a first key', {}, 'toggleUI', 1, 'KeyH', { toggleUI: ['KeyH'] }],
  ['own keys count', { land: ['KeyG'] }, 'coo', 0, 'KeyG', { coo: ['KeyG'], land: ['Space'] }],
] as const)('%s', (_name, own, action, slot, code, expected) => {
  expect(rebind(own as Partial<KeyBindings>, { action, slot }, code)).toMatchObject(expected)
})

it.each(['Escape', 'KeyM', 'KeyP', 'KeyL', 'ShiftLeft', '', 'KeyF'])(
  'changes nothing for %s: refused or taken',
  (code) => {
    expect(rebind({}, { action: 'land', slot: 0 }, code)).toBeNull()
  },
)
