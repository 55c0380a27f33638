import { reactive } from 'vue'
import type { Polyline } from './geometry2d'
import type { ProceduralCityPlan } from './ProceduralCityPlan'

let currentPlan: ProceduralCityPlan | null = null

/** The generated city that was set up last. It stays while other cities are played. */
export const getProceduralPlan = (): ProceduralCityPlan | null => currentPlan

export function setProceduralPlan(plan: ProceduralCityPlan): void {
  currentPlan = plan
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

/** Pixels along one edge. */
export const PROC_PREVIEW_TILE_PX = 512

export const PROC_PREVIEW_PALETTE = {
  bg: '#ebebeb',
  park: '#91a587',
  garden: '#9baa91',
  paved: '#ebebe6',
  water: '#d7dce4',
  road: '#f8f8f8',
  serviceRoad: '#f2f2f2',
  arterial: '#ffffff',
  arterialCasing: '#d3d6da',
} as const

/** Along points whose z runs down the canvas, in its current stroke. */
export function strokePolyline(context: CanvasPath & CanvasDrawPath, points: Polyline): void {
  if (points.length < 2) return
  context.beginPath()
  context.moveTo(points[0].x, points[0].z)
  for (let i = 1; i < points.length; i++) context.lineTo(points[i].x, points[i].z)
  context.stroke()
}
