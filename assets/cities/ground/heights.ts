import { length2D } from '@/procgen/geometry2d'
import type { Sketch } from './sketch'

/** The typical and the greatest height of buildings around a place, metres, and the name of its smallest quarter. */
export function heightsAt({ base, zones }: Sketch, x: number, z: number) {
  let { typical, peak } = base
  let name = ''
  for (const zone of zones) {
    const away = length2D(zone.x - x, zone.z - z) / zone.radius
    const share = Math.max(0, Math.min(1, (1.25 - away) / 0.4))
    typical += (zone.typical - typical) * share
    peak += (zone.peak - peak) * share
    if (share >= 0.5) name = zone.name
  }
  return { typical, peak, name }
}
