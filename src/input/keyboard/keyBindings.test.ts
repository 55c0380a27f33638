/*
 * Tests the labels of keys, which codes a player may bind, and the labels taken from the player's
 * own keyboard layout. The layout cases stub the browser's keyboard and import the module afresh,
 * then compare labels before and after the layout is loaded.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { isBindableCode, keyCodeGlyph } from './keyBindings'

afterEach(() => {
  vi.unstubAllGlobals()
  // Without this, a layout loaded in one case could still be there in the next, which expects WASD
  // at first.
  vi.resetModules()
})

it.each([
  ['KeyW', 'W'],
  ['Digit1', '1'],
  ['NumpadEnter', 'Num Enter'],
  ['ArrowLeft', '←'],
  ['Space', '␣'],
  ['Backslash', '\\'],
  ['F5', 'F5'],
  ['ShiftLeft', 'ShiftLeft'],
  ['', ''],
  [undefined, ''],
])('%s is labelled %s', (code, label) => {
  expect(keyCodeGlyph(code)).toBe(label)
})

it('leaves Escape and the modifiers to the system', () => {
  expect(['KeyH', 'F5', 'Escape', 'ShiftRight', ''].map(isBindableCode)).toEqual([true, true, false, false, false])
})

describe("the player's keyboard", () => {
  it.each([
    {
      keyboard: 'a French one',
      // KeyD has an empty label here and must fall back to D.
      getLayoutMap: async () =>
        new Map([
          ['KeyW', 'z'],
          ['KeyA', 'q'],
          ['KeyS', 's'],
          ['KeyD', ''],
        ]),
      labels: 'ZQSD',
    },
    { keyboard: 'one with an ß', getLayoutMap: async () => new Map([['KeyS', 'ß']]), labels: 'WAßD' },
    {
      keyboard: 'one that the browser keeps secret',
      getLayoutMap: async () => {
        throw new Error('SecurityError')
      },
      labels: 'WASD',
    },
    { keyboard: 'an unknown one', getLayoutMap: undefined, labels: 'WASD' },
  ])('$keyboard shows $labels', async ({ getLayoutMap, labels }) => {
    vi.stubGlobal('navigator', { keyboard: getLayoutMap && { getLayoutMap } })
    const { keyboardLayoutLabel, loadKeyboardLayoutMap } = await import('./keyboardLayout')
    const read = () => [...'WASD'].map((key) => keyboardLayoutLabel(`Key${key}`, key)).join('')
    expect(read()).toBe('WASD')
    await loadKeyboardLayoutMap()
    // 'ß' has to stay as it is, since `toUpperCase` would make it 'SS'.
    expect(read()).toBe(labels)
  })
})
