import { Vector3 } from 'three'
import { backHeight, bodyBones } from './body'
import { mix, smoothstep } from './curve'
import { blade } from './feather'
import type { Surface } from './Surface'
import { mirroredName } from './skeleton'
import { rootHeight } from './wing'

/** Rows from the rump to the nape, the next over the last: place, from and to beside the spine, length. */
const rows = [
  { z: -5.7, from: 0, to: 0.9, length: 2 },
  { z: -4.9, from: 0, to: 0.95, length: 1.9 },
  { z: -2.3, from: 1, to: 1.9, length: 2.1 },
  { z: -1.4, from: 1, to: 2.3, length: 2.3 },
  { z: -0.5, from: 1.1, to: 2.6, length: 2.3 },
  { z: 0.4, from: 1.2, to: 2.5, length: 2.1 },
  { z: 1.1, from: 1.4, to: 2.2, length: 1.7 },
]

/**
 * The back is smooth; where wings and tail leave it, feathers lie over their roots, whatever those do. Towards the spine
 * they sink into the skin.
 */
export function addMantle(surface: Surface): void {
  for (const [row, { z, from, to, length }] of rows.entries()) {
    const count = Math.round((to - from) / 0.5)
    for (let i = count; i >= 0; i--) {
      const x = mix(from, to, i / count) + (row % 2) * 0.2
      for (const side of x === 0 ? [1] : [-1, 1]) addFeather(surface, side * x, z, length)
    }
  }
}

function addFeather(surface: Surface, x0: number, z0: number, length: number): void {
  const turn = 0.06 * x0 // a little outward
  blade(surface, { length, leading: 0.44, trailing: 0.44, tip: 0.45, thickness: 0.06 }, (along, across, height) => {
    const x = x0 + Math.sin(turn) * along + Math.cos(turn) * across
    const z = z0 - Math.cos(turn) * along + Math.sin(turn) * across
    const skin = z < 1.3 && z > -4.5 ? Math.max(backHeight(x, z), rootHeight(z)) : backHeight(x, z)
    const shown = Math.max(smoothstep(0.7, 1.5, Math.abs(x)), smoothstep(-4.6, -5.4, z))
    const y = skin + mix(-0.2, 0.03, shown) + 0.07 * (along / length) + height
    const wing = 0.45 * smoothstep(1.1, 2.6, Math.abs(x))
    const { Bone001 = 0, ...others } = bodyBones(z)
    const shoulder = x > 0 ? 'Bone002' : mirroredName('Bone002')
    return { at: new Vector3(x, y, z), bones: { ...others, Bone001: Bone001 * (1 - wing), [shoulder]: Bone001 * wing } }
  })
}
