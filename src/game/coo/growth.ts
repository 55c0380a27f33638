import { GameConstants } from '@/core/GameConstants'
import { easeOutCubic } from '../texts/ScreenUtils'
import { cooEffectConfig as config } from './cooEffectConfig'

/** Scale of a plane of light, which pulses a little. That of plane 0 also says how far the coo is heard. */
export function planeScale(
  plane: number,
  { progress, animationTime, strength }: { progress: number; animationTime: number; strength: number },
): number {
  const grown = config.baseScaleOffset + (config.maxScales[plane] ?? 0) * easeOutCubic(progress)
  const speed = config.pulseSpeedBase + plane * config.pulseSpeedIncrement
  const depth = config.pulseAmountBase - plane * config.pulseAmountDecrement
  const pulse = 1 + depth * Math.sin(animationTime * speed)
  return grown * pulse * (0.55 + 0.45 * strength) * GameConstants.COO.MAX_RADIUS
}
