import { GameConstants } from '@/core/GameConstants'
import type { GamepadType } from '@/input/gamepad/padState'
import type { FindEachOtherResult } from '@/ui/ending/endingTexts'
import type { Area } from '@/world/labels/LabelledPlaces'

export type VignetteMode = 'none' | 'vignette' | 'tilt-shift' | 'dof' | 'dof-light' | 'sepia' | 'crt'

/** A discovery, told on the screen for a moment. */
export interface DiscoveryCard {
  readonly id: number
  /** Absent for landmarks. */
  readonly label?: string
  readonly name: string
  readonly osmRef?: string | null
}

/** What the screen shows. Game.vue itself reads nothing in here that changes in every frame. */
export function startView({ startsAtOnce, isMultiplayer }: Record<'startsAtOnce' | 'isMultiplayer', boolean>) {
  const hasBriefing = !startsAtOnce && !isMultiplayer
  return {
    // The way into play.
    /** Briefing or intro: nobody flies, the camera stays close. */
    showInstructions: hasBriefing,
    showInstructionsLayer: hasBriefing,
    showMapVignette: false,
    showMapVignetteScene: false,
    vignetteCityKey: null as string | null,
    /** Who moves the pigeon over the screen. */
    pigeonDriver: 'globe' as 'globe' | 'vignette' | null,
    transitionPigeonTint: 0x111111,
    /** Units of its model along the longest side; 0 until it is there. */
    pigeonModelMaxDim: 0,
    isIntroFading: false,
    /** The white sheet over a world in the making. */
    showSceneFade: true,
    sceneFadeOpacity: 1,

    /** Play has begun. */
    gameplayActive: false,
    /** The ending: with its photo, once that is there, and whether it beat the city's best time. */
    showGameOver: false,
    soulmateSnapshot: null as string | null,
    isNewRecordTime: false,
    /** The map lies over it. */
    showGameOverStats: false,
    /** Of a game in which players look for one another. */
    findEachOtherResult: null as FindEachOtherResult | null,
    showPostcard: false,
    /** When the city's dates were complete, seconds of play; null if not in this game. */
    datesSeconds: null as number | null,
    /** What the dove says. */
    doveText: '',
    /** The landmark that it wants to see, or the one just reached: their references. */
    datePlanned: '',
    dateFound: '',
    showSettings: false,
    isTabInactive: false,
    /** The others cannot be heard: the line is broken, or they are looking for a new host. */
    isReconnecting: false,

    showTutorial: false,
    /** It speaks of the coo meter. */
    tutorialHighlightCoo: false,

    /** Whole seconds of play; `clock.elapsedTime` has the fractions. */
    playSeconds: 0,
    /** Strength of the coo. Falls slowly, rises with seeds. */
    cooRadius: GameConstants.COO.BASE_RADIUS as number,
    isCooMeterEnabled: true,
    /** Pigeons that have heard the last coo. */
    currentCooHitCount: 0,
    /** Enough of them to boast. */
    streakVisible: false,
    /** More than ever before. */
    isNewRecord: false,
    /** The bird sits on a roof, and the player looks out from there. */
    isPerched: false,
    /** There is a roof on which it can land. */
    showLandingPrompt: false,
    /** Whose buttons the prompt names; null for keys. */
    landingPad: null as GamepadType | null,
    perchHintFaded: false,
    /** The player brakes, and looks around. */
    isSlowLookActive: false,

    isAutoplayEnabled: false,
    isAutoCooEnabled: false,
    /** The player cooed in a calm flight. */
    calmEngaged: false,
    /** A calm flight: no score, no seeds, no streaks. */
    gamificationHidden: false,

    /** No sign or card before play has settled. */
    areaNotificationsEnabled: false,
    currentArea: null as Area | null,
    /** The oldest first. */
    activeLandmarks: [] as DiscoveryCard[],
    /** Counts up with each discovery of this player. */
    celebrations: 0,

    uiIdleHidden: false,
    uiManuallyHidden: false,
    vignetteMode: 'none' as VignetteMode,
  }
}

export type GameView = ReturnType<typeof startView>
