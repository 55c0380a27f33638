import { GameConstants } from '@/core/GameConstants'
import type { GamepadType } from '@/input/gamepad/padState'
import type { FindEachOtherResult } from '@/ui/ending/endingTexts'
import type { Area } from '@/world/labels/LabelledPlaces'

export type VignetteMode = 'none' | 'vignette' | 'tilt-shift' | 'dof' | 'dof-light' | 'sepia' | 'crt'

/** A card that shows a discovery on the screen for a moment. */
export interface DiscoveryCard {
  readonly id: number
  /** Heading of the card. Landmarks have none: the card then shows its default one. */
  readonly label?: string
  readonly name: string
  readonly osmRef?: string | null
}

/** Initial state of what the screen shows. Game.vue itself reads no member that changes in every frame. */
export function startView({ startsAtOnce, isMultiplayer }: Record<'startsAtOnce' | 'isMultiplayer', boolean>) {
  const hasBriefing = !startsAtOnce && !isMultiplayer
  return {
    // From the briefing into play
    /** The briefing or the intro is shown: nobody flies yet, and the camera stays close to the bird. */
    showInstructions: hasBriefing,
    showInstructionsLayer: hasBriefing,
    showMapVignette: false,
    showMapVignetteScene: false,
    vignetteCityKey: null as string | null,
    /** The screen that moves the overlay pigeon: the briefing's globe, the intro map or none. */
    pigeonDriver: 'globe' as 'globe' | 'vignette' | null,
    transitionPigeonTint: 0x111111,
    /** Longest side of the overlay pigeon's model, in units of the model; 0 until it has loaded. */
    pigeonModelMaxDim: 0,
    isIntroFading: false,
    /** Covers the game with white while its world is being built. */
    showSceneFade: true,
    sceneFadeOpacity: 1,

    /** True since play has begun. */
    gameplayActive: false,
    /** The screen of the ending is open. */
    showGameOver: false,
    /** Address of the ending's photo; null until it has been taken. */
    soulmateSnapshot: null as string | null,
    /** The soulmate was found faster than ever before in this city. */
    isNewRecordTime: false,
    /** The big map is open over the screen of the ending. */
    showGameOverStats: false,
    /** Who found whom, in a game whose players look for one another. */
    findEachOtherResult: null as FindEachOtherResult | null,
    showPostcard: false,
    /** Seconds of play after which the city's dates were complete; null if that wasn't in this game. */
    datesSeconds: null as number | null,
    /** What the dove says; empty while it is silent. */
    doveText: '',
    /** Reference of the landmark that the dove wants to see; empty for none. */
    datePlanned: '',
    /** Reference of that landmark once it has been reached, until the dove's next wish. */
    dateFound: '',
    showSettings: false,
    isTabInactive: false,
    /** No messages arrive from other players: the connection is lost, or they are choosing a new host. */
    isReconnecting: false,
    /** Code of the room in which the players are. A new host opens a new one. */
    roomCode: null as string | null,

    showTutorial: false,
    /** The tutorial explains the coo meter, which is highlighted. */
    tutorialHighlightCoo: false,

    /** Whole seconds of play; `clock.elapsedTime` has the fractions. */
    playSeconds: 0,
    /** Strength of the next coo. It falls slowly, and rises with seeds. */
    cooRadius: GameConstants.COO.BASE_RADIUS as number,
    isCooMeterEnabled: true,
    /** Number of pigeons that the last coo has hit. */
    currentCooHitCount: 0,
    /** Shows the streak counter: the last coo has hit enough pigeons. */
    streakVisible: false,
    /** The last coo has hit more pigeons than any before. */
    isNewRecord: false,
    /** The bird sits on a roof, and the player looks out from there. */
    isPerched: false,
    /** There is a roof on which the bird can land. */
    showLandingPrompt: false,
    /** Gamepad whose buttons the landing prompt names; null for the keyboard. */
    landingPad: null as GamepadType | null,
    perchHintFaded: false,
    /** The player brakes, and looks around. */
    isSlowLookActive: false,

    isAutoplayEnabled: false,
    isAutoCooEnabled: false,
    /** The player has cooed in a calm flight, which brings back score, seeds and streaks. */
    calmEngaged: false,
    /** Hides score, seeds and streaks, in a calm flight. */
    gamificationHidden: false,

    /** Allows the signs of areas and landmarks, from some seconds after the start of play. */
    areaNotificationsEnabled: false,
    currentArea: null as Area | null,
    /** Cards on the screen, the oldest first. */
    activeLandmarks: [] as DiscoveryCard[],
    /** Counter that rises with each discovery of this player that is celebrated with confetti. */
    celebrations: 0,

    uiIdleHidden: false,
    uiManuallyHidden: false,
    vignetteMode: 'none' as VignetteMode,
  }
}

export type GameView = ReturnType<typeof startView>
