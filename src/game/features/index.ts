import type { GameContext } from '../context'
import { GameLoop } from '../GameLoop'
import { useAutopilot } from './useAutopilot'
import { useControlSettings } from './useControlSettings'
import { useControls } from './useControls'
import { useCooing } from './useCooing'
import { useDiscoveries } from './useDiscoveries'
import { useDove } from './useDove'
import { useEnding } from './useEnding'
import { useEntry } from './useEntry'
import { useFeather } from './useFeather'
import { useFlight } from './useFlight'
import { useGameClock } from './useGameClock'
import { useGameStart } from './useGameStart'
import { useGraphics } from './useGraphics'
import { useIdleUi } from './useIdleUi'
import { useIntroPicture } from './useIntroPicture'
import { useMultiplayer } from './useMultiplayer'
import { usePause } from './usePause'
import { usePerch } from './usePerch'
import { usePicture } from './usePicture'
import { usePointerLock } from './usePointerLock'
import { useSaves } from './useSaves'
import { useSharedEnding } from './useSharedEnding'
import { useTabVisibility } from './useTabVisibility'
import { useToggles } from './useToggles'
import { useTutorial } from './useTutorial'

/** The features of the game screen. Each is set up once per game. To add one, add a line here. */
export const features = {
  autopilot: useAutopilot,
  clock: useGameClock,
  controls: useControls,
  controlSettings: useControlSettings,
  cooing: useCooing,
  discoveries: useDiscoveries,
  dove: useDove,
  ending: useEnding,
  entry: useEntry,
  feather: useFeather,
  flight: useFlight,
  graphics: useGraphics,
  idle: useIdleUi,
  intro: useIntroPicture,
  loop: (game: GameContext): GameLoop => new GameLoop(game),
  pause: usePause,
  perch: usePerch,
  picture: usePicture,
  pointer: usePointerLock,
  saves: useSaves,
  sharedEnding: useSharedEnding,
  start: useGameStart,
  tab: useTabVisibility,
  toggles: useToggles,
  multiplayer: useMultiplayer,
  tutorial: useTutorial,
}

type Features = typeof features
type Offers = { readonly [Name in keyof Features]: ReturnType<Features[Name]> }

declare module '../context' {
  /**
   * What the features offer one another, such as `game.pause.toggle()`. Don't call it during set-up: some features are
   * still missing then. It is declared here so that the context needs no import of any feature.
   */
  interface GameContext extends Offers {}
}
