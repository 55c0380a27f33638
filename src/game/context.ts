import { onBeforeUnmount, reactive } from 'vue'
import { Belongings } from '@/core/Belongings'
import { type GameStore, useGameStore } from '@/state/store'
import type { Autopilot } from './features/useAutopilot'
import type { ControlSettings } from './features/useControlSettings'
import type { Controls } from './features/useControls'
import type { Cooing } from './features/useCooing'
import type { Discoveries } from './features/useDiscoveries'
import type { Entry } from './features/useEntry'
import type { Flight } from './features/useFlight'
import type { GameClock } from './features/useGameClock'
import type { GameStart } from './features/useGameStart'
import type { Graphics } from './features/useGraphics'
import type { IdleUi } from './features/useIdleUi'
import type { IntroPicture } from './features/useIntroPicture'
import type { Pause } from './features/usePause'
import type { PointerLock } from './features/usePointerLock'
import type { Saves } from './features/useSaves'
import type { Toggles } from './features/useToggles'
import type { GameLoop } from './GameLoop'
import type { GameWorld } from './GameWorld'
import { tearDown } from './teardown'
import { type GameView, startView } from './viewState'

/** How a game is entered and left. */
export interface GameOptions {
  readonly isMultiplayer: boolean
  readonly gameMode: 'soulmate' | 'findEachOther'
  /** Without a briefing, into the store's city. */
  readonly startsAtOnce: boolean
  goToMainMenu(): void
}

/** What the parts of the screen offer one another: `game.pause.toggle()`. Called when something happens, not in set-up. */
export interface GameFeatures {
  autopilot: Autopilot
  clock: GameClock
  controls: Controls
  controlSettings: ControlSettings
  cooing: Cooing
  discoveries: Discoveries
  entry: Entry
  flight: Flight
  graphics: Graphics
  idle: IdleUi
  intro: IntroPicture
  loop: GameLoop
  pause: Pause
  pointer: PointerLock
  saves: Saves
  start: GameStart
  toggles: Toggles
}

/** One game, from mount to unmount. */
export interface GameContext extends GameFeatures {
  readonly options: GameOptions
  readonly store: GameStore
  /** Reactive: what the template shows, never a 3D object. */
  readonly view: GameView
  /** Aborted first at unmount. Ask it after every wait, and give it to listeners. */
  readonly leaving: AbortSignal
  /** What must be given back at the end: the last first. */
  readonly belongings: Belongings
  /** Not there, or complete. */
  world: GameWorld | null
}

type Features = { [Name in keyof GameFeatures]: (game: GameContext) => GameFeatures[Name] }

/** Call it while Game.vue is set up. */
export function createGame(options: GameOptions, features: Features): GameContext {
  const exit = new AbortController()
  const game = {
    options,
    store: useGameStore(),
    view: reactive(startView(options)),
    leaving: exit.signal,
    belongings: new Belongings(),
    world: null,
  } as unknown as GameContext
  for (const [name, use] of Object.entries(features)) Object.assign(game, { [name]: use(game) })
  if (import.meta.env.DEV) Object.assign(window, { game }) // for the console, pictures and tests
  onBeforeUnmount(() => {
    exit.abort()
    tearDown(game)
    if (import.meta.env.DEV) Object.assign(window, { game: null })
  })
  return game
}
