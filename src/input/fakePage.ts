import { vi } from 'vitest'

/** A page for tests in Node, with what input code needs: a clock, animation frames, window events and gamepads. */
export function fakePage() {
  const frames = new Map<number, () => void>()
  const pads: (Gamepad | null)[] = []
  const page = Object.assign(new EventTarget(), { innerWidth: 1000, innerHeight: 500 })
  let now = 1000
  let lastFrame = 0
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', { pointerLockElement: null })
  vi.stubGlobal('navigator', { getGamepads: () => pads })
  vi.stubGlobal('performance', { now: () => now })
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => {
    frames.set(++lastFrame, callback)
    return lastFrame
  })
  vi.stubGlobal('cancelAnimationFrame', (frame: number) => frames.delete(frame))

  return {
    pads,
    /** Lets time pass, then runs one animation frame. */
    frame(afterMs = 16) {
      now += afterMs
      const due = [...frames.values()]
      frames.clear()
      for (const callback of due) callback()
    },
    wait: (ms: number) => {
      now += ms
    },
    /** Sends a window event with the given fields, and returns it. */
    send<Fields extends object>(type: string, fields: Fields): Event & Fields {
      const event = Object.assign(new Event(type, { cancelable: true }), fields)
      page.dispatchEvent(event)
      return event
    },
  }
}

/** A standard gamepad at rest. Tests press its buttons and push its sticks by index. */
export function fakePad(id = 'Test pad', index = 0) {
  const buttons = Array.from({ length: 17 }, () => ({ pressed: false, touched: false, value: 0 }))
  const pad = { id, index, connected: true, mapping: 'standard', axes: [0, 0, 0, 0], buttons }
  const press = (button: number, value = 1) => {
    buttons[button].pressed = value > 0
    buttons[button].value = value
  }
  return Object.assign(pad as unknown as Gamepad & { axes: number[] }, { press })
}
