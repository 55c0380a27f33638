/*
 * Keeps the switches in one reactive object and pushes the whole set into the game after each
 * change. `set` merges the changes first, so `apply` works from complete values and can be
 * repeated. Before the world exists, only the loop, the audio and the autopilot are reached.
 */
import { shallowReactive } from 'vue'
import { isFogExp2 } from '@/core/threeKinds'
import { setGameAudioEnabled } from '@/state/audio/AudioManager'
import type { GameContext } from '../context'
import { defaultToggles, type PerformanceToggles } from '../toggles'

export interface Toggles {
  readonly on: Readonly<PerformanceToggles>
  set(changes: Partial<PerformanceToggles>): void
  toggleStreetLabels(): void
}

/** Applies the switches to the running game. The game loop itself reads those that only skip one of its steps. */
export function useToggles(game: GameContext): Toggles {
  const on = shallowReactive(defaultToggles())

  function apply() {
    Object.assign(game.loop.on, on)
    setGameAudioEnabled(on.enableAudioEffects)
    if (!on.enableAutoplay) game.autopilot.stop()
    if (!game.world) return
    const { scene, cityGrid, playerManager, buildingShadowMap, fogManager, volumetricClouds, edgeBarrier } = game.world
    // Density 0 makes the fog invisible while the fog object stays in the scene, ready to be
    // switched on again.
    if (isFogExp2(scene.fog)) scene.fog.density = on.enableFog ? fogManager.getFogDensity() : 0
    if (cityGrid.streetLabels) cityGrid.streetLabels.streetLabelsEnabled = on.enableStreetLabels
    fogManager.setRainEnabled(on.enableRain)
    volumetricClouds.setEnabled(on.enableVolumetricClouds)
    edgeBarrier.setEnabled(on.enableEdgeBarrier)
    playerManager.setAnimationsEnabled(on.enablePlayerAnimations)
    cityGrid.shaderManager?.setGroundShadowsEnabled(on.enableGroundShadows)
    buildingShadowMap.setEnabled(on.enableGroundShadows)
    // Comes after both shadow switches, and runs on any `set` while ground shadows are on, even if
    // another switch changed.
    if (on.enableGroundShadows) cityGrid.renderShadows()
  }

  function set(changes: Partial<PerformanceToggles>) {
    Object.assign(on, changes)
    apply()
  }

  return { on, set, toggleStreetLabels: () => set({ enableStreetLabels: !on.enableStreetLabels }) }
}
