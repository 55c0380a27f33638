import { GameConstants } from '@/core/GameConstants'
import { type WindReport, windSystem } from '@/core/wind'
import type { FlightState } from './FlightState'

export interface PlayerWindReport extends WindReport {
  effect: number // on the bird's speed, units per second
  effectPercent: number // -60..100
  headwindIntensity: number // 0..1
}

type Blown = Pick<FlightState, 'windEnabled' | 'currentWindEffect' | 'currentHeadwindIntensity'>

export function reportWind(flight: Blown, report: PlayerWindReport): PlayerWindReport | null {
  if (!flight.windEnabled) return null
  Object.assign(report, windSystem.getWindInfo())
  report.effect = flight.currentWindEffect
  report.effectPercent = Math.round((flight.currentWindEffect / GameConstants.WIND.MAX_EFFECT) * 100)
  report.headwindIntensity = flight.currentHeadwindIntensity
  return report
}
