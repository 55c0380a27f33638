import { onBeforeUnmount, reactive } from 'vue'
import { Belongings } from '@/core/Belongings'
import { type GameStore, useGameStore } from '@/state/store'
import { features, type GameFeatures } from './features'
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

/** Call it while Game.vue is set up. */
export function createGame(options: GameOptions): GameContext {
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
