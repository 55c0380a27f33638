import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { createRenderer, nextTick, ref } from 'vue'
import type { SteamInput, SteamInputRecord } from '@/host/steam'
import { useGameStore } from '@/state/store'
import { fakePad, fakePage } from '../fakePage'
import { GAMEPAD_BUTTONS } from '../gamepad/gamepadNames'
import { SteamInputState } from '../steam/SteamInputState'
import { useMenuGamepad } from './useMenuGamepad'

const { A, B } = GAMEPAD_BUTTONS

afterEach(() => {
  SteamInputState.destroyInstance()
  vi.unstubAllGlobals()
})

/** Mounts a component without a page. Returns a function that unmounts it. */
function mount(setup: () => void): () => void {
  const node = {}
  const { createApp } = createRenderer<object, object>({
    createElement: () => node,
    createText: () => node,
    createComment: () => node,
    insert: () => {},
    remove: () => {},
    parentNode: () => node,
    nextSibling: () => null,
    patchProp: () => {},
    setText: () => {},
    setElementText: () => {},
  })
  const app = createApp({
    setup() {
      setup()
      return () => null
    },
  })
  app.mount({})
  return () => app.unmount()
}

it('a menu reads the gamepad only while it is open, through the interface that the player has chosen', async () => {
  const page = fakePage()
  let push = (_record: SteamInputRecord) => {}
  const steam: Partial<SteamInput> = {
    onInputState: (listener) => {
      push = listener
    },
  }
  vi.stubGlobal('desktopShell', { steam, isSteamEnabled: () => true })
  setActivePinia(createPinia())
  const pad = fakePad()
  page.pads.push(pad)
  const shown = ref(false)
  const presses: number[] = []
  const unmount = mount(() => {
    useMenuGamepad({ isShown: () => shown.value, onPress: (button) => presses.push(button) })
  })
  const tap = (button: number) => {
    pad.press(button)
    page.frame(301)
    pad.press(button, 0)
    page.frame()
    return presses.splice(0)
  }

  page.send('gamepadconnected', {})
  expect(tap(A)).toEqual([])
  shown.value = true
  await nextTick()
  pad.press(B) // the press that opened the menu
  page.frame()
  expect(presses).toEqual([])
  pad.press(B, 0)
  expect(tap(A)).toEqual([A])

  push({ connected: true, actionSet: 'Menu', back: true })
  page.frame()
  expect(presses.splice(0)).toEqual([B])
  expect(tap(A)).toEqual([])
  useGameStore().gamepadInputMode = 'standard'
  await nextTick()
  expect(tap(A)).toEqual([A])

  unmount()
  expect(tap(A)).toEqual([])
})
