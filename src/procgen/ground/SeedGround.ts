import { PROCEDURAL_ORIGIN_TILE, PROCEDURAL_ZOOM } from '@/core/proceduralTiles'
import {
  type Point,
  type Polygon,
  type Polyline,
  pointSegmentDistance,
  polygonCentroid,
  type Rect,
} from '../geometry2d'
import { ROAD_WIDTHS, tileSizeMeters } from '../planFrame'
import { type ArterialCell, Arterials, drawDiagonals } from './Arterials'
import type { CityFrame, CityGround, GroundUse, MainRoad } from './CityGround'
import { Coast } from './Coast'
import { Districts } from './Districts'

/** Metres that stay free around the middle of a trunk road. */
export const TRUNK_CLEARANCE = { building: ROAD_WIDTHS.trunk / 2 + 4, paving: ROAD_WIDTHS.trunk / 2 + 2 }

/** The ground of a generated city: a coast or none, districts, arterials, and trunk roads across everything. */
export class SeedGround implements CityGround {
  readonly frame: CityFrame
  readonly worldW: number
  readonly worldH: number
  readonly coast: Coast
  readonly districts: Districts
  readonly arterials: Arterials

  #diagonals: readonly Polyline[] = []
  #trunks: MainRoad[] | null = null

  constructor(
    readonly seed: number,
    readonly tilesX: number,
    readonly tilesY: number,
  ) {
    const tileSize = tileSizeMeters()
    const { x: baseTileX, y: baseTileY } = PROCEDURAL_ORIGIN_TILE
    this.frame = { zoom: PROCEDURAL_ZOOM, baseTileX, baseTileY, tileSize, tilesX, tilesY }
    this.worldW = tilesX * tileSize
    this.worldH = tilesY * tileSize
    this.coast = new Coast(seed, this.worldW, this.worldH)
    this.districts = new Districts(seed, this)
    this.arterials = new Arterials(seed, this.worldW, this.worldH)
    this.#diagonals = drawDiagonals(seed, tilesX * tilesY, this.worldW, this.worldH, this.districts.downtowns)
  }

  /** Trunk roads as straight segments. `chooseCampusCells` may remove some, when a campus finds no other place. */
  get diagonals(): readonly Polyline[] {
    return this.#diagonals
  }
  set diagonals(lines) {
    this.#diagonals = lines
    this.#trunks = null
  }

  /** The cells whose middle lies in the city, which leaves out the outermost. */
  cellsInCity(): ArterialCell[] {
    return this.arterials.cells.filter(
      ({ nominal: { x, z } }) => x >= 0 && x <= this.worldW && z >= 0 && z <= this.worldH,
    )
  }

  waterSignedDist(x: number, z: number): number {
    return this.coast.signedDist(x, z)
  }
  densityAt(x: number, z: number): number {
    return this.districts.densityAt(x, z)
  }
  districtAt(x: number, z: number) {
    return this.districts.districtAt(x, z)
  }
  parkFieldAt(x: number, z: number): number {
    return this.districts.parkFieldAt(x, z)
  }
  inCentralPark(x: number, z: number): boolean {
    return this.districts.inCentralPark(x, z)
  }
  hasTowersAt(): boolean {
    return true
  }
  heightAt(_x: number, _z: number, metres: number): number {
    return metres
  }

  cellsIn(area: Rect): ArterialCell[] {
    return this.arterials.cellsIn(area)
  }
  reachRoad(cell: ArterialCell, edge: number, from: Point, ux: number, uz: number, t: number): number {
    return this.arterials.reachRoad(cell, edge, from, ux, uz, t)
  }

  roadsIn(area: Rect): MainRoad[] {
    this.#trunks ??= this.#onLand(this.diagonals.map((points) => ({ type: 'trunk', points })))
    return [...this.#onLand(this.arterials.roadsIn(area)), ...this.#trunks]
  }
  waterIn(area: Rect, inset: number) {
    return this.coast.waterIn(area, inset)
  }
  parksIn(): Polygon[] {
    return []
  }

  clipStreet(points: Polyline): Polyline[] {
    return this.coast.clipToLand(points)
  }

  /** Tests only the corners of a footprint, and for paving also its middle: an edge may still cross a trunk road. */
  isFree(footprint: Polygon, use: GroundUse): boolean {
    switch (use) {
      case 'grass':
        return true
      case 'paving':
        return [...footprint, polygonCentroid(footprint)].every((p) => this.#isOffTrunks(p, TRUNK_CLEARANCE.paving))
      case 'building':
        return footprint.every(
          (p) => this.waterSignedDist(p.x, p.z) >= 6 && this.#isOffTrunks(p, TRUNK_CLEARANCE.building),
        )
    }
  }

  #isOffTrunks(p: Point, clearance: number): boolean {
    return this.diagonals.every(([a, b]) => pointSegmentDistance(p, a, b) >= clearance)
  }

  #onLand(roads: MainRoad[]): MainRoad[] {
    return roads.flatMap((road) => this.coast.clipToLand(road.points).map((points) => ({ ...road, points })))
  }
}
