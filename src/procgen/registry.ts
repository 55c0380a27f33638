import { reactive } from 'vue'
import type { ProceduralCityPlan } from './ProceduralCityPlan'

let currentPlan: ProceduralCityPlan | null = null

/** The generated city that was set up last. It stays while other cities are played. */
export const getProceduralPlan = (): ProceduralCityPlan | null => currentPlan

export function setProceduralPlan(plan: ProceduralCityPlan): void {
  readElsewhere = null
  currentPlan = plan
}

/**
 * Reads a file of the current generated city in a worker. Null when there is no such file, undefined when the worker
 * has just stopped.
 */
export type PlanReader = (path: string) => Promise<string | null | undefined>
let readElsewhere: PlanReader | null = null

export const getPlanReader = (): PlanReader | null => readElsewhere

export function setPlanReader(reader: PlanReader | null): void {
  readElsewhere = reader
}

/**
 * Changes with every map picture of the generated city, which are drawn while the game runs. Read `version` in a
 * computation that uses such a picture, so that it runs again.
 */
export const proceduralPreviewState = reactive({ version: 0 })

const previewTileUrls = new Map<string, string>()
let overviewUrl: string | null = null

/**
 * Address of a tile's map picture, null until it has been drawn. Don't keep it: it is revoked when the next city is set
 * up.
 */
export const getProceduralPreviewTileUrl = (tileKey: string): string | null => previewTileUrls.get(tileKey) ?? null

/** Address of the map of the whole city: at first its water and main roads, in the end everything. Null until drawn. */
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
