/*
 * Assembles the shared game object, lets each feature add its part to it, and ties its end to the
 * unmounting of the component.
 */
import '@/render/versionedLoaders'
import { onBeforeUnmount, reactive } from 'vue'
import { Belongings } from '@/core/Belongings'
import { useGameStore } from '@/state/store'
import type { GameContext, GameOptions } from './context'
import { features } from './features'
import { tearDown } from './teardown'
import { startView } from './viewState'

/** Creates one game with all its features. Call it during the set-up of Game.vue. */
export function createGame(choices: Omit<GameOptions, 'isMultiplayer'>): GameContext {
  const options: GameOptions = { ...choices, isMultiplayer: choices.networkManager !== null }
  const exit = new AbortController()
  const game = {
    options,
    store: useGameStore(),
    view: reactive(startView(options)),
    leaving: exit.signal,
    disposables: new Belongings(),
    world: null,
  } as unknown as GameContext
  // Features are created in the order of their entries. While one is being created, it finds only
  // the earlier ones on `game`.
  for (const [name, use] of Object.entries(features)) Object.assign(game, { [name]: use(game) })
  if (import.meta.env.DEV) Object.assign(window, { game }) // for the console and for browser tests
  onBeforeUnmount(() => {
    // Listeners to `leaving` run during this call, so they still find the game intact before
    // `tearDown`.
    exit.abort()
    tearDown(game)
    if (import.meta.env.DEV) Object.assign(window, { game: null })
  })
  return game
}
