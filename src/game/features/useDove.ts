import { quietPlaces } from '@/core/cities/quietPlaces'
import { GameConstants } from '@/core/GameConstants'
import { pick } from '@/core/prng'
import { loadDateLandmarkPositions } from '@/i18n/dateLandmarks'
import { getMessageList, i18n } from '@/i18n/i18n'
import { getLandmarkName } from '@/i18n/places/placeNames'
import type { GameContext } from '../context'
import { clueMode } from '../ending/record'
import type { GameWorld } from '../GameWorld'

// Delays in seconds of play: none of them runs while the game is paused
const FIRST_NUDGE = 8 // time from the ending to the dove's first wish
const AFTER_A_DATE = 15 // time from a date to the dove's next wish
const POSTCARD_DELAY = 3 // time from the last date to the postcard
const CAPTION = 8 // how long the dove's words are shown

export interface DoveDates {
  /** Starts the dove's wishes, once the ending is closed. */
  startDoveNudges(): void
  /** Moves the dove, and shows its wishes and the postcard in time. Call once per frame of play. */
  update(world: GameWorld, dt: number): void
  /** Name of a date's landmark in the player's language. */
  nameOf(key: string): string
  /** Call when any player has discovered a landmark. */
  onDiscovered(key: string): void
  /** Checks whether all dates are complete. The first time they are, the city sends a postcard. */
  checkDateCompletion(): void
  showPostcardCelebration(): void
  handlePostcardContinue(): void
}

/** The soulmate as a dove, and the landmarks that it wants to see with the player: the city's dates. */
export function useDove(game: GameContext): DoveDates {
  const { store, view, options } = game
  let untilNudge = Number.POSITIVE_INFINITY
  let untilPostcard = Number.POSITIVE_INFINITY
  let untilSilence = 0

  const isOpen = (key: string | null) =>
    key !== null && Object.hasOwn(store.curatedLandmarks, key) && !store.discoveredLandmarks.has(key)

  function say(text: string) {
    view.doveText = text
    untilSilence = CAPTION
  }

  function pickNewNudgeTarget() {
    const open = Object.keys(store.curatedLandmarks).filter(isOpen)
    store.setDoveNudgeTarget(pick(open) ?? null)
    if (!open.length) dates.checkDateCompletion()
  }

  function showDoveNudge() {
    untilNudge = Number.POSITIVE_INFINITY
    if (!isOpen(store.doveNudgeTarget)) pickNewNudgeTarget()
    view.dateFound = ''
    const target = store.doveNudgeTarget
    view.datePlanned = target ?? ''
    if (!target) return
    game.world?.cityGrid.streetLabels?.discoveredLandmarkNames.delete(target) // else it could not be discovered
    say(i18n.global.t('doveNudge.suggestion', { name: dates.nameOf(target) }))
    untilNudge = 45 + 30 * Math.random()
  }

  function fly({ soulmateDove, playerManager }: GameWorld, dt: number) {
    const bird = playerManager.playerObject
    if (!soulmateDove || !bird || !store.hasFoundSoulmate || !store.gameOverDismissed) return
    if (!soulmateDove.isSpawned()) return void soulmateDove.spawn(bird.position, bird.rotation.y)
    const wind = playerManager.getWindInfo()
    if (wind) soulmateDove.setWindBoost(wind.effect, GameConstants.WIND.MAX_EFFECT)
    soulmateDove.update(bird.position, bird.rotation.y, dt)
  }

  const dates: DoveDates = {
    startDoveNudges() {
      view.datePlanned = view.dateFound = ''
      untilNudge = FIRST_NUDGE
      void loadDateLandmarkPositions(store.currentCity) // for clues to landmarks
    },

    update(world, dt) {
      fly(world, dt)
      untilNudge -= dt
      untilPostcard -= dt
      untilSilence -= dt
      if (untilNudge <= 0) showDoveNudge()
      if (untilSilence <= 0) view.doveText = ''
      if (untilPostcard <= 0) dates.showPostcardCelebration()
    },

    nameOf(key) {
      const name = store.curatedLandmarks[key] || key
      return key.includes('/') ? getLandmarkName(key, name) : name
    },

    onDiscovered(key) {
      if (key !== store.doveNudgeTarget) return
      view.dateFound = key
      view.datePlanned = ''
      store.setDoveNudgeTarget(null)
      dates.checkDateCompletion()
      say(quietPlaces.has(key) ? '' : (pick(getMessageList('doveNudge.reactions')) ?? 'lovely!'))
      untilNudge = AFTER_A_DATE
    },

    checkDateCompletion() {
      const all = Object.keys(store.curatedLandmarks)
      if (store.dateCompleted || !all.length || all.some(isOpen)) return
      store.setDateCompleted(true)
      const seconds = game.clock.elapsedTime
      view.datesSeconds = seconds
      untilPostcard = POSTCARD_DELAY
      if (options.isMultiplayer) return
      const { currentCity: city, cluesEnabled, clueDensity } = store
      const { noClues, halfClues } = clueMode({
        city,
        seconds,
        cluesEnabled,
        clueDensity,
        onAutopilot: view.isAutoplayEnabled,
      })
      store.setDatesCompleted({ cityKey: city, playTime: seconds, noClues, halfClues })
      game.saves.autosave()
    },

    showPostcardCelebration() {
      untilPostcard = Number.POSITIVE_INFINITY
      view.showPostcard = true
      view.doveText = '' // it would cover the time on the postcard
      store.unpauseGame() // the postcard can be opened from the pause menu
      game.pointer.request()
    },

    handlePostcardContinue() {
      view.showPostcard = false
      game.pointer.stampPause() // the same press of Escape must not pause the game
    },
  }
  return dates
}
