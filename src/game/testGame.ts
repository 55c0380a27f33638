import EventEmitter from 'node:events'
import { createPinia } from 'pinia'
import { vi } from 'vitest'
import { createRenderer } from 'vue'
import { i18n } from '@/i18n/i18n'
import type { GameContext } from './context'
import { createGame } from './createGame'
import type { GameWorld } from './GameWorld'

EventEmitter.defaultMaxListeners = 0 // all listeners of a game hang on one abort signal

/** Vue renderer that draws nothing. */
const nullRenderer = createRenderer<object, object>({
  createElement: () => ({}),
  createText: () => ({}),
  createComment: () => ({}),
  insert: () => {},
  remove: () => {},
  setText: () => {},
  setElementText: () => {},
  patchProp: () => {},
  parentNode: () => ({}),
  nextSibling: () => null,
})

/** Object that has every member and accepts every call. */
const stub: object = new Proxy(() => {}, { get: () => stub, apply: () => stub })

/** A world of stubs, except for the parts that a test passes. */
export const stubWorld = (parts: object): GameWorld =>
  new Proxy(parts, { get: (own, name) => Reflect.get(own, name) ?? stub }) as GameWorld

/** Mounts the real game screen in Node. Its world consists of stubs and the parts passed. Timers are Vitest's. */
export function mountGame(options: Partial<Parameters<typeof createGame>[0]> = {}, world: Partial<GameWorld> = {}) {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'performance', 'requestAnimationFrame', 'cancelAnimationFrame'],
  })
  const classes = new Set<string>()
  const classList = {
    toggle: (name: string, on: boolean) => (on ? classes.add(name) : classes.delete(name)),
    remove: (name: string) => classes.delete(name),
  }
  const page = Object.assign(new EventTarget(), {
    hidden: false,
    hasFocus: (): boolean => true,
    pointerLockElement: null as object | null,
    exitPointerLock: () => lockPointer(null),
    body: { classList },
    querySelector: () => null,
  })
  const lockPointer = (element: object | null) => {
    page.pointerLockElement = element
    page.dispatchEvent(new Event('pointerlockchange'))
  }
  const canvas = { requestPointerLock: () => lockPointer(canvas) }
  const view = Object.assign(new EventTarget(), {
    game: null as GameContext | null,
    innerWidth: 1000,
    innerHeight: 500,
  })
  vi.stubGlobal('window', view)
  vi.stubGlobal('document', page)
  vi.stubGlobal('cancelAnimationFrame', () => {})
  vi.stubGlobal('innerWidth', 1000)
  vi.stubGlobal('innerHeight', 500)

  const left = { count: 0 }
  const goToMainMenu = () => void left.count++
  const setup = () => {
    createGame({ networkManager: null, gameMode: 'soulmate', startsAtOnce: false, goToMainMenu, ...options })
    return () => null
  }
  const app = nullRenderer.createApp({ setup })
  app.use(createPinia()).use(i18n).mount({})
  const { game } = view
  if (!game) throw new Error('the game screen was not set up')
  game.world = stubWorld({
    renderer: { domElement: canvas },
    playerManager: { cameraController: null, playerObject: null },
    ...world,
  })
  return { game, page, view, classes, lockPointer, left, end: () => app.unmount() }
}
