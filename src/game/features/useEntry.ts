import { isMobile } from '@/core/device/DevicePerformance'
import { startAmbientLoop, startSoundtrack } from '@/state/audio/AudioManager'
import { forgetFlight } from '@/state/flightHistory'
import type { Spawn } from '@/ui/intro/IntroMap'
import type { GameContext } from '../context'
import { wait } from '../waits'

/** How long the briefing fades out under the intro map. */
const HANDOFF_MS = 420
const AREA_NOTICES_AFTER_MS = 5000

export interface Entry {
  /** Milliseconds on the page's clock at which play began. */
  playingSince: number
  // Events of the briefing and the intro map, in this order
  onMenuCityChanged(city: string | null): void
  onNewGameHandoff(chosen?: { cityKey?: string }): void
  onNewGameStart(): void
  /** The start of the flight has been chosen on the map; `onVignetteDone` follows five seconds later. */
  onSpawnChosen(spawn: Spawn | null): void
  onVignetteDone(spawn: Spawn | null): Promise<void>
  /** Starts play, once the world is complete. */
  enterPlay(): void
}

/** Leads from the briefing over the intro map into play. */
export function useEntry(game: GameContext): Entry {
  const { store, view, leaving } = game

  const entry: Entry = {
    playingSince: Number.POSITIVE_INFINITY,

    onMenuCityChanged(city) {
      view.transitionPigeonTint = city === 'procedural' ? 0xf2f2f2 : 0x111111
    },

    onNewGameHandoff({ cityKey } = {}) {
      forgetFlight()
      view.transitionPigeonTint = 0x111111
      view.vignetteCityKey = cityKey ?? store.currentCity
      view.showMapVignette = true
    },

    async onNewGameStart() {
      forgetFlight()
      view.showMapVignetteScene = true
      view.pigeonDriver = 'vignette'
      view.showInstructions = false
      await wait(HANDOFF_MS, leaving)
      view.showInstructionsLayer = false
    },

    onSpawnChosen(spawn) {
      if (spawn) store.updatePlayerPosition({ x: spawn.spawnX, y: store.player.position.y, z: spawn.spawnZ })
      if (!isMobile()) game.start.prepareWorld() // a phone has no memory for the map and the world at the same time
    },

    async onVignetteDone(spawn) {
      view.pigeonDriver = null
      await wait(120, leaving)
      if (leaving.aborted) return
      if (!(await game.start.startGame())) return
      view.showMapVignette = view.showMapVignetteScene = false
      if (spawn) game.world?.playerManager.snapToWorldPosition(spawn.spawnX, spawn.spawnZ)
      entry.enterPlay()
      void game.tutorial.welcome()
    },

    enterPlay() {
      game.world?.playerManager.cameraController?.snapToTarget()
      view.showInstructions = view.showInstructionsLayer = false
      view.gameplayActive = true
      game.idle.show() // the HUD may have faded while the player had nothing to do
      entry.playingSince = performance.now()
      game.clock.resync()
      store.unpauseGame()
      game.pointer.request()
      startSoundtrack()
      startAmbientLoop()
      game.graphics.watchFrameRate()
      void game.intro.fadeOut()
      void announceAreas()
    },
  }

  async function announceAreas() {
    await wait(AREA_NOTICES_AFTER_MS, leaving)
    view.areaNotificationsEnabled = true
  }

  return entry
}
