/*
 * Carries the stored graphics settings into the running game and lowers the quality by one step
 * when frames come too slowly. Settings travel one way: they are loaded from storage, then handed
 * to the view, the toggles, a global constant and the parts of the world. The frame monitor closes
 * the loop, since a slow result saves a lower quality and applies everything again.
 */
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GraphicsQuality } from '@/core/device/graphicsQuality'
import { GameConstants } from '@/core/GameConstants'
import type { PostProcessingManager } from '@/render/post/PostProcessingManager'
import {
  type GraphicsSettings,
  loadGraphicsSettings,
  saveGraphicsSettings,
  windowBloomEnabledForCity,
} from '@/state/graphicsSettings'
import type { GameContext } from '../context'
import { type FrameRate, FrameRateMonitor } from '../FrameRateMonitor'

const AO = {
  low: { mode: 'direct-edge-bright-1', radius: 0.4 },
  medium: { mode: 'direct-edge-bright-2', radius: 0.45 },
  high: { mode: 'direct-edge-bright-4', radius: 0.5 },
}

/**
 * `minimal` has no entry, so stepping down ends there.
 */
const NEXT_LOWER: Partial<Record<GraphicsQuality, GraphicsQuality>> = { high: 'medium', medium: 'low', low: 'minimal' }

export interface Graphics {
  /** Applies the stored settings to the running game. */
  apply(): void
  applyComfortVignette(): void
  /** Starts to measure whether this phone is fast enough. */
  watchFrameRate(): void
  /** Counts a frame that took `dt` seconds, as measured. */
  countFrame(dt: number): void
}

export function useGraphics(game: GameContext): Graphics {
  const { store, view } = game
  const monitor = new FrameRateMonitor()

  function apply() {
    const settings = loadGraphicsSettings()
    view.vignetteMode = settings.dofEnabled ? 'dof' : 'none'
    game.idle.setEnabled(settings.hideUIWhenInactive)
    game.toggles.set({
      enableGroundShadows: settings.groundShadowsEnabled,
      enableStreetLabels: settings.streetLabelsEnabled,
    })
    // This constant is global: later games keep the value until it is set again.
    GameConstants.PIGEON.CLUE_PROBABILITY = settings.clueDropPercent / 100
    // Before the world exists only the settings above take effect, so this has to be called again
    // once `game.world` is set.
    if (!game.world) return
    const { playerManager, postProcessingManager, cooEffectManager, fogManager, stars, cityGrid } = game.world
    playerManager.setIridescenceEnabled(settings.ssaoEnabled)
    cooEffectManager.screenDistortionEnabled = settings.screenDistortionEnabled
    stars.setEnabled(settings.starsEnabled)
    fogManager.setNebulaEnabled(settings.nebulaEnabled)
    if (cityGrid.chimneySmoke) cityGrid.chimneySmoke.container.visible = settings.chimneySmokeEnabled
    cityGrid.streetLabels?.setAreaLabelOcclusionEnabled(settings.graphicsQuality === 'high')
    applyEffects(postProcessingManager, settings)
  }

  function applyEffects(effects: PostProcessingManager, settings: GraphicsSettings) {
    // A stored quality without an entry in the table gets the values of `high`.
    const { mode, radius } = AO[settings.aoQuality] ?? AO.high
    effects.setSSAOEnabled(settings.ssaoEnabled)
    effects.setSSAOHalfRes(false)
    effects.setSSAOMode(mode)
    effects.setSSAORadius(radius)
    const cityDefault = cityManager.getPostProcessingConfig().windowBloomEnabled
    effects.setWindowBloomEnabled(windowBloomEnabledForCity(settings, store.currentCity, cityDefault))
    game.picture.fitWindow()
    applyComfortVignette()
  }

  function applyComfortVignette() {
    // Both settings must be on; otherwise the strength goes back to 0, which also removes a
    // vignette set earlier.
    const isWanted = store.reducedMotion && store.comfortVignette
    game.world?.postProcessingManager.setComfortVignette(isWanted ? 0.65 : 0)
  }

  function stepDown({ avgFps, slowRatio }: FrameRate) {
    const settings = loadGraphicsSettings()
    const graphicsQuality = NEXT_LOWER[settings.graphicsQuality]
    if (!settings.autoAdaptGraphicsEnabled || !graphicsQuality) return
    const autoAdaptGraphicsLevel = settings.autoAdaptGraphicsLevel + 1
    // Saving must come before `apply`, which reads the settings from storage again and would
    // otherwise bring back the old quality. From `high` at level 0, the first step stores `medium`
    // at level 1.
    saveGraphicsSettings({ ...settings, graphicsQuality, autoAdaptGraphicsLevel })
    apply()
    const { aoQuality, ssaoEnabled } = settings
    const now = { avgFps, slowRatio, graphicsQuality, aoQuality, ssaoEnabled, autoAdaptGraphicsLevel }
    console.info('[Graphics] Auto-adapt applied staged mobile settings', now)
    // Starts a new measurement, so that frames drawn at the old quality don't count against the
    // new one.
    monitor.reset()
  }

  return {
    apply,
    applyComfortVignette,
    watchFrameRate() {
      if (isMobile() && loadGraphicsSettings().autoAdaptGraphicsEnabled) monitor.reset()
    },
    countFrame(dt) {
      // Frames outside active flight, or in a hidden tab where browsers slow down drawing, say
      // nothing about the speed of the device and would distort the measurement.
      if (!view.gameplayActive || view.showGameOver || view.isTabInactive) return
      const rate = monitor.add(dt)
      if (rate?.isSlow) stepDown(rate)
    },
  }
}
