import { isMobile } from '@/core/device/DevicePerformance'

/** What a game can do without, for speed or on request. */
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
  /** Phones without it show a pause button. */
  enableMinimap: true,
  enableBigMap: false, // until there is one
  /** A paused game draws one frame in thirty. */
  enablePausedRenderSkip: isMobile(),
})

export type PerformanceToggles = ReturnType<typeof defaultToggles>
