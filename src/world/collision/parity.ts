import type { BuildingForcefield } from './BuildingForcefield'

const COMPARED = ['x', 'z', 'r', 'yMin', 'yMax', 'halfX', 'halfZ'] as const

const isSame = (a: BuildingForcefield, b: BuildingForcefield): boolean =>
  COMPARED.every((key) => Math.abs((a[key] ?? -1) - (b[key] ?? -1)) <= 0.01)

/** Logs a warning if the shapes in a baked file differ from those that are computed from the tile's meshes. */
export function reportDifferences(
  sectionKey: string,
  baked: readonly BuildingForcefield[],
  live: readonly BuildingForcefield[],
): void {
  const liveOnly = [...live]
  const bakedOnly = baked.filter((field) => {
    const match = liveOnly.findIndex((other) => isSame(field, other))
    if (match >= 0) liveOnly.splice(match, 1)
    return match < 0
  })
  if (!bakedOnly.length && !liveOnly.length) return
  console.warn(
    `[FFParity] ${sectionKey}: MISMATCH — baked ${baked.length}, live ${live.length}, ${bakedOnly.length} baked-only, ${liveOnly.length} live-only`,
    { bakedOnly: bakedOnly.slice(0, 5), liveOnly: liveOnly.slice(0, 5) },
  )
}
