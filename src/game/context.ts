import type { InjectionKey } from 'vue'
import type { Belongings } from '@/core/Belongings'
import type { NetworkManager } from '@/net/NetworkManager'
import type { GameStore } from '@/state/store'
import type { GameWorld } from './GameWorld'
import type { GameView } from './viewState'

/** Options of how a game starts and ends. */
export interface GameOptions {
  /** The session of a game with others, null in a game played alone. Whoever opened the game ends the session. */
  readonly networkManager: NetworkManager | null
  /** True in a game with others, that is when `networkManager` is set. */
  readonly isMultiplayer: boolean
  readonly gameMode: 'soulmate' | 'findEachOther'
  /** Skips the briefing and starts in the store's current city. */
  readonly startsAtOnce: boolean
  goToMainMenu(): void
}

/** One game, from mount to unmount. Each feature in features/index.ts is a member under its name: `game.pause`. */
export interface GameContext {
  readonly options: GameOptions
  readonly store: GameStore
  /** Reactive state that the template shows. Never put a 3D object into it. */
  readonly view: GameView
  /** Aborted first at unmount. Check it after every await, and pass it to event listeners. */
  readonly leaving: AbortSignal
  /** Everything that is disposed at the end of the game, last in, first out. */
  readonly disposables: Belongings
  /** The complete 3D world; null until it has been built, and after the game. */
  world: GameWorld | null
}

/** Opens the developers' panels over a game. The app provides it if the address asks for them, and never to players. */
export const OPEN_TOOLS: InjectionKey<(game: GameContext) => void> = Symbol('open tools')
