import { reactive } from 'vue'
import type { ProceduralCityPlan } from './ProceduralCityPlan'

let currentPlan: ProceduralCityPlan | null = null

/** The generated city that was set up last. It stays while other cities are played. */
export const getProceduralPlan = (): ProceduralCityPlan | null => currentPlan

export function setProceduralPlan(plan: ProceduralCityPlan): void {
  readElsewhere = null
  currentPlan = plan
}

/** Reads the files of the current city in a thread of its own, while one runs. Undefined: it has just stopped. */
export type PlanReader = (path: string) => Promise<string | null | undefined>
let readElsewhere: PlanReader | null = null

export const getPlanReader = (): PlanReader | null => readElsewhere

export function setPlanReader(reader: PlanReader | null): void {
  readElsewhere = reader
}

/** Its map pictures are drawn while the game runs: a computation that asks for one reads `version` and runs again. */
export const proceduralPreviewState = reactive({ version: 0 })

const previewTileUrls = new Map<string, string>()
let overviewUrl: string | null = null

/** Null until the tile has been drawn. Don't keep the address: it is given back when the next city is set up. */
export const getProceduralPreviewTileUrl = (tileKey: string): string | null => previewTileUrls.get(tileKey) ?? null

/** The whole city in one picture: at first its water and main roads, in the end everything. */
export const getProceduralOverviewUrl = (): string | null => overviewUrl

export function publishTilePreview(tileKey: string, picture: Blob): void {
  previewTileUrls.set(tileKey, URL.createObjectURL(picture))
  proceduralPreviewState.version++
}

export function publishOverview(picture: Blob): void {
  if (overviewUrl) URL.revokeObjectURL(overviewUrl)
  overviewUrl = URL.createObjectURL(picture)
  proceduralPreviewState.version++
}

export function clearPreviews(): void {
  for (const url of previewTileUrls.values()) URL.revokeObjectURL(url)
  previewTileUrls.clear()
  if (overviewUrl) URL.revokeObjectURL(overviewUrl)
  overviewUrl = null
  proceduralPreviewState.version++
}
