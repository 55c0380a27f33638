import { isMobile } from '@/core/device/DevicePerformance'

/** Default switches for the parts of a game that can be left out, for speed or by the player's choice. */
export const defaultToggles = () => ({
  enableFog: true,
  enableRain: !isMobile(),
  enableFlocking: true,
  enableCityShaderUpdates: true,
  enablePlayerTrail: true,
  enablePickupAnimations: true,
  enableNPCAnimations: true,
  enableCooEffects: true,
  enableHtmlTextUpdates: true,
  enableGroundShadows: true,
  enableStreetLabels: true,
  enableEdgeBarrier: true,
  enableVolumetricClouds: !isMobile(),
  enableAutoplay: true,
  enablePlayerAnimations: true,
  enableAudioEffects: true,
  /** Shows the minimap. Phones without it show a pause button instead. */
  enableMinimap: true,
  /** Offers the big map of the city during a pause, in the ending and in the tutorial. */
  enableBigMap: true,
  /** Draws only one frame in thirty while the game is paused. */
  enablePausedRenderSkip: isMobile(),
})

export type PerformanceToggles = ReturnType<typeof defaultToggles>
