import { FogExp2 } from 'three'
import { shallowReactive } from 'vue'
import { GameConstants } from '@/core/GameConstants'
import { setGameAudioEnabled } from '@/state/audio/AudioManager'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'
import { defaultToggles, type PerformanceToggles } from '../toggles'

export interface Toggles {
  readonly on: Readonly<PerformanceToggles>
  set(changes: Partial<PerformanceToggles>): void
  toggleStreetLabels(): void
}

/** The switches, and what follows when one is thrown. Those that only leave out a step are read by the loop. */
export function useToggles(game: GameContext): Toggles {
  const on = shallowReactive(defaultToggles())

  function apply() {
    Object.assign(game.loop.on, on)
    setGameAudioEnabled(on.enableAudioEffects)
    if (!on.enableAutoplay) game.autopilot.stop()
    if (!game.world) return
    const { scene, cityGrid, playerManager, buildingShadowMap, fogManager, volumetricClouds, edgeBarrier } = game.world
    if (scene.fog instanceof FogExp2) scene.fog.density = on.enableFog ? fogManager.getFogDensity() : 0
    if (!on.enableRain) fogManager.forceRainVisible(false)
    volumetricClouds?.setEnabled(on.enableVolumetricClouds)
    if (on.enableVolumetricClouds) fillSky(game.world)
    else volumetricClouds?.clearLoadedClouds()
    edgeBarrier?.setEnabled(on.enableEdgeBarrier)
    playerManager.setAnimationsEnabled(on.enablePlayerAnimations)
    cityGrid.shaderManager?.setGroundShadowsEnabled(on.enableGroundShadows)
    buildingShadowMap.setEnabled(on.enableGroundShadows)
    if (on.enableGroundShadows) cityGrid.renderShadows()
  }

  function set(changes: Partial<PerformanceToggles>) {
    Object.assign(on, changes)
    apply()
  }

  return { on, set, toggleStreetLabels: () => set({ enableStreetLabels: !on.enableStreetLabels }) }
}

/** Clouds over the sections around the bird; those that have theirs keep them. */
function fillSky({ volumetricClouds, playerManager: { playerObject } }: GameWorld): void {
  if (!volumetricClouds || !playerObject) return
  const { POINT_WIDTH: width, POINT_HEIGHT: height, INITIAL_LOAD_RADIUS: radius } = GameConstants.GRID
  const gx = Math.floor(playerObject.position.x / width)
  const gz = Math.floor(playerObject.position.z / height)
  for (let x = -radius; x <= radius; x++) {
    for (let z = -radius; z <= radius; z++) {
      volumetricClouds.createCloudsForGridSection(gx + x, gz + z, width, height)
    }
  }
}
