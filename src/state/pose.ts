import type { Vec3 } from '@/core/cities/values'
import { tileKey } from '@/core/tileMaths'
import type { GameState } from './state'

// These functions run in every frame. Call them with the store: actions of the store would allocate at each call.

type Track = Pick<
  GameState,
  'player' | 'currentGrid' | 'worldConfig' | 'coordUtils' | 'forceTileVisit' | 'exploredTiles' | 'visitedTiles'
>

/** Stores the player's position, and records the tile if it is another one. */
export function updatePlayerPosition(state: Track, position: Vec3): void {
  copy(position, state.player.position)
  if (!state.coordUtils) return
  const { zoom, baseTileX, baseTileY, tileSize } = state.worldConfig
  const x = Math.floor(position.x / tileSize)
  const z = Math.floor(position.z / tileSize)
  const hasMoved = x !== state.currentGrid.x || z !== state.currentGrid.z
  if (!hasMoved && !state.forceTileVisit) return
  if (hasMoved) state.currentGrid = { x, z }
  state.forceTileVisit = false
  const key = tileKey(zoom, baseTileX + x, baseTileY + z)
  state.exploredTiles.add(key)
  state.visitedTiles.add(key)
}

export const updatePlayerRotation = (state: Pick<GameState, 'player'>, rotation: Vec3): void =>
  copy(rotation, state.player.rotation)

export const updatePlayerVelocity = (state: Pick<GameState, 'player'>, velocity: Vec3): void =>
  copy(velocity, state.player.velocity)

export function updatePlayerMouseHeightOffset({ player }: Pick<GameState, 'player'>, offset: number): void {
  player.mouseHeightOffset = Number.isFinite(offset) ? offset : 0
}

function copy({ x, y, z }: Vec3, target: Vec3): void {
  target.x = x
  target.y = y
  target.z = z
}
