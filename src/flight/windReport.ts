import { GameConstants } from '@/core/GameConstants'
import { type WindReport, windSystem } from '@/core/wind'
import type { FlightState } from './FlightState'

export interface PlayerWindReport extends WindReport {
  effect: number // speed that the wind adds, units per second
  effectPercent: number // effect in percent of the largest one, -60..100
  headwindIntensity: number // strength of the headwind, 0..1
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
