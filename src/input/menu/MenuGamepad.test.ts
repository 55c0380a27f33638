import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { SteamInput, SteamInputRecord } from '@/host/steam'
import { fakePad, fakePage } from '../fakePage'
import { GAMEPAD_AXES, GAMEPAD_BUTTONS } from '../gamepad/gamepadNames'
import { SteamInputState } from '../steam/SteamInputState'
import { MenuGamepad, type MenuGamepadOptions } from './MenuGamepad'

const { A, B, DPAD_UP, DPAD_DOWN } = GAMEPAD_BUTTONS

let page: ReturnType<typeof fakePage>
let pad: ReturnType<typeof fakePad>
let menu: MenuGamepad
let heard: string[]

beforeEach(() => {
  page = fakePage()
  pad = fakePad()
  page.pads.push(null, pad)
  heard = []
})

afterEach(() => {
  menu.dispose()
  SteamInputState.destroyInstance()
  vi.unstubAllGlobals()
})

/** Starts a poller and waits until the 300 ms are over in which it ignores presses. */
function open(options: MenuGamepadOptions = {}): MenuGamepad {
  menu = new MenuGamepad({
    onButton: (button, pressed) => heard.push(`${pressed ? 'press' : 'release'} ${button}`),
    ...options,
  })
  menu.start()
  page.frame(301)
  return menu
}

/** Presses and releases that were reported since the last call. */
function news(): string[] {
  return heard.splice(0)
}

describe('a menu reads the gamepad', () => {
  it('reports presses and releases, but no press that began on the previous screen', () => {
    pad.press(A)
    open()
    page.frame(5000)
    expect(news()).toEqual([])
    pad.press(A, 0)
    page.frame()
    pad.press(A)
    page.frame()
    expect(news()).toEqual([`release ${A}`, `press ${A}`])
  })

  it('takes the left stick as a d-pad and leaves axes unscaled', () => {
    const axes: number[] = []
    open({ onAxis: (axis, value) => axis === GAMEPAD_AXES.LEFT_Y && axes.push(value) })
    for (const y of [0.1, -0.6, -0.4]) {
      pad.axes[1] = y
      page.frame()
    }
    expect(news()).toEqual([`press ${DPAD_UP}`, `release ${DPAD_UP}`])
    expect(axes.slice(-3)).toEqual([0, -0.6, -0.4])
  })

  it('repeats a held direction after 400 ms, then every 90 ms', () => {
    open({ repeatDirections: true })
    pad.press(DPAD_DOWN)
    const times: number[] = []
    for (let ms = 0; ms <= 600; ms += 10) {
      page.frame(10)
      if (news().length) times.push(ms)
    }
    expect(times).toEqual([0, 400, 490, 580])
  })

  it('can be closed by the press it reports, opened again by a controller, and disposed for good', () => {
    open({
      onButton: (button) => {
        heard.push(`button ${button}`)
        menu.stop()
      },
    })
    pad.press(B)
    page.frame()
    page.frame()
    expect(news()).toEqual([`button ${B}`])

    page.send('gamepadconnected', {})
    page.frame(301)
    pad.press(A)
    page.frame()
    expect(news()).toEqual([`button ${A}`])

    menu.dispose()
    page.send('gamepadconnected', {})
    pad.press(DPAD_UP)
    page.frame(301)
    expect(news()).toEqual([])
  })
})

describe('a menu reads Steam Input', () => {
  let push: (record: SteamInputRecord) => void
  const actionSets: string[] = []

  beforeEach(() => {
    const steam: Partial<SteamInput> = {
      onInputState: (listener) => {
        push = listener
      },
      inputSetActionSet: async (name) => {
        actionSets.push(name)
        throw new Error('the shell is busy')
      },
    }
    vi.stubGlobal('desktopShell', { steam })
  })

  it('in the terms of a standard pad, with the browser pad as the fallback', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const y: number[] = []
    open({ onAxis: (axis, value) => axis === GAMEPAD_AXES.LEFT_Y && y.push(value) }).setSteamInputMode(true)
    expect(actionSets).toEqual(['Menu'])
    page.wait(301)

    push({ connected: true, actionSet: 'Menu', select: true, stick: { x: 0, y: 0.8 } })
    page.frame()
    expect(news()).toEqual([`press ${A}`, `press ${DPAD_UP}`])
    expect(y.at(-1)).toBe(-0.8)

    push({ connected: true, actionSet: 'Gameplay', coo: true })
    page.frame()
    expect(news()).toEqual([])

    // The browser now reports the same held button, which is not a second press.
    push({ connected: false, actionSet: 'Menu' })
    pad.press(A)
    page.frame()
    expect(news()).toEqual([`release ${DPAD_UP}`])
  })
})
