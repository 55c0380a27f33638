import type { Object3D, Vector3 } from 'three'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { AREA_LABEL_LAYER } from '@/core/renderLayers'
import { i18n } from '@/i18n/i18n'
import { ensureNameTables } from '@/i18n/places/nameTables'
import { sampleHeightmapWorld } from '../heights/HeightmapManager'
import type { Tile } from '../tenants/Tenants'
import type { TileSection, TileTurn } from '../tileSection'
import { AREA_REACH, DISCOVERY_REACH, nearestPlace } from './discovery'
import type { Area, LabelledPlaces, Landmark } from './LabelledPlaces'
import { LabelMeshes } from './LabelMeshes'
import { createLabel, type Label, type LabelPlan, TYPES, updateLabel } from './labels'
import { type LoadedLandmark, landmarksOf } from './landmarksOf'
import { loadNameFonts } from './nameFonts'
import { PlaceFiles, type PlaceItem } from './PlaceFiles'
import { planLabels, planSign, type Surroundings } from './planLabels'
import { roofAt } from './roofAt'
import { addMetrics, type KnownMetrics, placeSign } from './signs'
import { placeOf, type Spot } from './streetNames'
import { TextAtlas } from './TextAtlas'

interface LoadedArea extends PlaceItem {
  readonly worldPosition: Spot
}

interface City {
  readonly currentCity: string
  /** How far a dive has raised the city. */
  readonly _swoopOffset: number
}

/** How far houses of a tile may reach into its neighbours. */
const OVERHANG = 60

/**
 * Shows the names of streets, areas and landmarks in the city, tile by tile. Reports which area the bird is in and
 * which landmarks it discovers.
 */
export class StreetLabels implements LabelledPlaces {
  streetLabelsEnabled = true
  readonly loadedAreas = new Map<string, LoadedArea[]>()
  /** Landmarks by tile. Each belongs to a single tile, even if several tiles list it. */
  readonly loadedLandmarks = new Map<string, LoadedLandmark[]>()
  readonly landmarkLabelCandidates = new Map<string, readonly LoadedLandmark[]>()
  /** Labels by tile, in the order in which they were created. */
  readonly activeLabels = new Map<string, Label[]>()
  readonly landmarkMeshMetrics = new Map<string, KnownMetrics>()
  discoveredLandmarkNames = new Set<string>()
  currentArea: Area | null = null

  readonly #files = new PlaceFiles()
  readonly #atlas = new TextAtlas(isMobile() ? 160 : 320)
  readonly names = new LabelMeshes(this.#atlas)
  /** The containers of loaded tiles. Their houses may hide signs of the same tile and of its neighbours. */
  readonly #houses = new Map<string, Object3D>()
  readonly #seen: Label[] = []
  readonly #areaListeners: ((area: Area) => void)[] = []
  readonly #landmarkListeners: ((landmark: Landmark) => unknown)[] = []
  readonly #around: Surroundings = {
    frame: cityManager.getWorldFrame(),
    bounds: cityManager.getWorldBounds(),
    currentLabels: () => [...this.activeLabels.values()].flat(),
    isDense: !isMobile(),
  }

  constructor(readonly city: City) {}

  async onTileLoaded({ section, turn }: Pick<Tile, 'section' | 'turn'>): Promise<void> {
    const { tileKey, heights, container } = section
    const { frame } = this.#around
    this.#houses.set(tileKey, container)
    const record = await this.#files.loadPlaceData(tileKey)
    const landmarks = landmarksOf(tileKey, record, {
      frame,
      landmarks: cityManager.getLandmarks(),
      customLandmarks: cityManager.getCustomLandmarks(),
    })
    if (record.areas.length || record.streets.length || landmarks.length) await this.#prepareToWrite()
    if (!(await turn())) return
    const labels: Label[] = []
    this.activeLabels.set(tileKey, labels)
    const areas = record.areas.map((area) => ({ ...area, worldPosition: placeOf(frame, area.center, area) }))
    this.loadedAreas.set(tileKey, areas)
    this.landmarkLabelCandidates.set(tileKey, landmarks)
    const taken = new Set([...this.loadedLandmarks.values()].flat().map(({ osmRef }) => osmRef))
    const own = landmarks.filter(({ osmRef }) => !taken.has(osmRef))
    this.loadedLandmarks.set(tileKey, own)

    for (const plan of planLabels(record, own, this.#around)) {
      labels.push(this.#write(plan, sampleHeightmapWorld(plan.place.x, plan.place.z, heights)))
      if (!(await turn())) return
    }
    await this.#clearRoofs(tileKey, turn)
  }

  /**
   * Removes the labels of a tile. Landmarks that another loaded tile lists too are handed over to that tile, with their
   * signs.
   */
  onTileUnloaded({ tileKey }: Pick<TileSection, 'tileKey'>): void {
    const labels = this.activeLabels.get(tileKey) ?? []
    const landmarks = this.loadedLandmarks.get(tileKey) ?? []
    const { activeLabels, loadedAreas, loadedLandmarks, landmarkLabelCandidates } = this
    for (const lists of [activeLabels, loadedAreas, loadedLandmarks, landmarkLabelCandidates, this.#houses])
      lists.delete(tileKey)
    for (const landmark of landmarks) {
      const heir = this.findReplacementLandmarkCandidate(landmark.osmRef)
      if (!heir) continue
      this.loadedLandmarks.get(heir)?.push(landmark)
      const sign = labels.findIndex(({ key }) => key === landmark.osmRef)
      const [label] = sign < 0 ? [this.#write(planSign(landmark))] : labels.splice(sign, 1)
      this.activeLabels.get(heir)?.push(label)
    }
    for (const { letters } of labels) this.#atlas.erase(letters)
  }

  /** Key of a loaded tile that lists the landmark, or null. */
  findReplacementLandmarkCandidate(key: string): string | null {
    for (const [tileKey, landmarks] of this.landmarkLabelCandidates)
      if (landmarks.some(({ osmRef }) => osmRef === key)) return tileKey
    return null
  }

  /** Writes all labels again in the player's language. Street names aren't translated. */
  async translate(): Promise<void> {
    await this.#prepareToWrite()
    for (const label of this.#around.currentLabels()) {
      this.#atlas.erase(label.letters)
      label.letters = this.#atlas.write(label.text(), TYPES[label.kind])
    }
  }

  setLandmarkMeshMetrics(key: string, metrics: KnownMetrics): void {
    const known: KnownMetrics = this.landmarkMeshMetrics.get(key) ?? {}
    this.landmarkMeshMetrics.set(key, known)
    addMetrics(known, metrics)
    for (const label of this.#around.currentLabels()) if (label.key === key) placeSign(label, known)
  }

  /** Sets whether area names fade behind buildings. Otherwise they are drawn over everything. */
  setAreaLabelOcclusionEnabled(on: boolean): void {
    const { areas, areaUniforms } = this.names
    areas.layers.set(on ? AREA_LABEL_LAYER : 0)
    areaUniforms.sceneDepthEnabled.value = 0
    areaUniforms.tSceneDepth.value = null // a texture can't be read while it belongs to the current render target
  }

  onAreaChange(listener: (area: Area) => void): void {
    this.#areaListeners.push(listener)
  }

  onLandmarkDiscovered(listener: (landmark: Landmark) => unknown): void {
    this.#landmarkListeners.push(listener)
  }

  syncDiscoveredLandmarks(keys: Iterable<string>): void {
    this.discoveredLandmarkNames = new Set(keys)
  }

  /** Updates all labels for the camera position `eye`. Call it every second frame, also while the game is paused. */
  update(eye: Vector3): void {
    const seen = this.#seen
    let count = 0
    for (const labels of this.activeLabels.values()) {
      for (const label of labels) {
        if (!this.streetLabelsEnabled && label.kind !== 'landmark') continue
        updateLabel(label, eye, this.city._swoopOffset)
        if (label.opacity > 0) seen[count++] = label
      }
    }
    seen.length = count
    this.names.show(seen.sort(farthestFirst), this.discoveredLandmarkNames)
  }

  checkPlayerArea(position: Spot): void {
    const area = nearestPlace(this.loadedAreas, position, AREA_REACH)
    if (!area || area.name === this.currentArea?.name) return
    this.currentArea = area
    for (const listener of this.#areaListeners) listener(area)
  }

  checkPlayerLandmarks(position: Spot): void {
    for (const landmarks of this.loadedLandmarks.values()) {
      for (const landmark of landmarks) {
        const { osmRef, worldPosition } = landmark
        const dx = worldPosition.x - position.x
        const dz = worldPosition.z - position.z
        if (dx * dx + dz * dz >= DISCOVERY_REACH ** 2 || this.discoveredLandmarkNames.has(osmRef)) continue
        let isRefused = false
        for (const listener of this.#landmarkListeners) if (listener(landmark) === false) isRefused = true
        if (!isRefused) this.discoveredLandmarkNames.add(osmRef)
      }
    }
  }

  dispose(): void {
    this.activeLabels.clear()
    this.names.dispose()
    this.#atlas.dispose()
  }

  /**
   * Loads the translated names and the fonts. Both must be there before a label is created, since its text is drawn
   * only once.
   */
  async #prepareToWrite(): Promise<void> {
    await Promise.all([ensureNameTables(i18n.global.locale.value), loadNameFonts(this.city.currentCity)])
  }

  #write(plan: LabelPlan, hill = 0): Label {
    const label = createLabel(plan, this.#atlas.write(plan.text(), TYPES[plan.kind]), hill)
    if (plan.kind === 'landmark') placeSign(label, this.landmarkMeshMetrics.get(plan.key) ?? {})
    return label
  }

  /**
   * Raises signs above the houses that they stand in, if their landmark has no mesh of its own. A new tile may bring
   * houses below the signs of other tiles, and signs above the houses of other tiles.
   */
  async #clearRoofs(newTile: string, turn: TileTurn): Promise<void> {
    const reach = this.#around.frame.tileSize / 2 + OVERHANG
    const newSigns = this.activeLabels.get(newTile)
    for (const sign of this.#around.currentLabels()) {
      const { kind, key, place } = sign
      if (kind !== 'landmark' || this.landmarkMeshMetrics.get(key)?.topY !== undefined) continue
      for (const [tileKey, houses] of this.#houses) {
        if (tileKey !== newTile && !newSigns?.includes(sign)) continue
        const { x, z } = houses.position
        if (Math.abs(place.x - x) > reach || Math.abs(place.z - z) > reach) continue
        const roof = roofAt(place, houses)
        if (roof !== null) this.setLandmarkMeshMetrics(key, { floorY: roof - this.city._swoopOffset })
        if (!(await turn())) return
      }
    }
  }
}

const farthestFirst = (a: Label, b: Label) => b.distance - a.distance
