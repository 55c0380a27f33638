import { Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { backHeight, bodyBones } from './body'
import { blade } from './feather'
import type { Surface } from './Surface'
import { mirrored } from './skeleton'
import { rootHeight } from './wingPlan'

/**
 * Rows of feathers from the rump to the nape, each lying over the one before: place along the body, reach to the sides,
 * length of the feathers.
 */
const rows = [
  { z: -5.7, reach: 0.8, length: 2 },
  { z: -4.9, reach: 0.9, length: 2 },
  { z: -4.1, reach: 1, length: 2 },
  { z: -3.3, reach: 1.15, length: 2 },
  { z: -2.4, reach: 1.6, length: 2 },
  { z: -1.5, reach: 2.3, length: 2.1 },
  { z: -0.7, reach: 2.55, length: 2 },
  { z: 0.1, reach: 2.5, length: 1.8 },
  { z: 0.8, reach: 2.2, length: 1.6 },
  { z: 1.4, reach: 1.3, length: 1.4 },
]

/** Adds the feathers of the back, from the nape to the tail. They cover the roots of the wings in every pose. */
export function addMantle(surface: Surface): void {
  for (const [row, { z, reach, length }] of rows.entries()) {
    const count = 2 * Math.round(reach / 0.52) + (row % 2)
    for (let i = 0; i <= count; i++) addFeather(surface, mix(-reach, reach, i / count), z, length)
  }
}

function addFeather(surface: Surface, x0: number, z0: number, length: number): void {
  const turn = 0.06 * x0 // the feathers point a little outward
  blade(surface, { length, leading: 0.42, trailing: 0.42, tip: 0.45, thickness: 0.05 }, (along, across, height) => {
    const x = x0 + Math.sin(turn) * along + Math.cos(turn) * across
    const z = z0 - Math.cos(turn) * along + Math.sin(turn) * across
    const overWing = smoothstep(1.4, 0.9, z) * smoothstep(-5.4, -4.7, z)
    const skin = Math.max(backHeight(x, z), mix(0, rootHeight(z), overWing))
    const y = skin + mix(-0.12, 0.07, along / length) + height
    const wing = 0.45 * smoothstep(1.1, 2.6, Math.abs(x))
    const { body = 0, ...others } = bodyBones(z)
    const shoulder = x > 0 ? 'wing' : mirrored('wing')
    return { at: new Vector3(x, y, z), bones: { ...others, body: body * (1 - wing), [shoulder]: body * wing } }
  })
}
