import type { InjectionKey } from 'vue'
import type { Belongings } from '@/core/Belongings'
import type { NetworkManager } from '@/net/NetworkManager'
import type { GameStore } from '@/state/store'
import type { GameWorld } from './GameWorld'
import type { GameView } from './viewState'

/** How a game is entered and left. */
export interface GameOptions {
  /** The session of a game with others, null in a game played alone. Whoever opened the game ends the session. */
  readonly networkManager: NetworkManager | null
  /** There is such a session. */
  readonly isMultiplayer: boolean
  readonly gameMode: 'soulmate' | 'findEachOther'
  /** Without a briefing, into the store's city. */
  readonly startsAtOnce: boolean
  goToMainMenu(): void
}

/** One game, from mount to unmount. The features join it too, each under its name in features/index.ts: `game.pause`. */
export interface GameContext {
  readonly options: GameOptions
  readonly store: GameStore
  /** Reactive: what the template shows, never a 3D object. */
  readonly view: GameView
  /** Aborted first at unmount. Ask it after every wait, and give it to listeners. */
  readonly leaving: AbortSignal
  /** What must be given back at the end: the last first. */
  readonly disposables: Belongings
  /** Not there, or complete. */
  world: GameWorld | null
}

/** Lays developers' panels over a game. The app provides it when the address asks for them, and never to players. */
export const OPEN_TOOLS: InjectionKey<(game: GameContext) => void> = Symbol('open tools')
