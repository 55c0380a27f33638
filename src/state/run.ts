import type { Vec3 } from '@/core/cities/values'
import { forgetFlight } from './flightHistory'
import { updatePlayerMouseHeightOffset, updatePlayerPosition, updatePlayerRotation, updatePlayerVelocity } from './pose'
import { type GameState, type GridPoint, newRun } from './state'

/** Actions of the store that change the state of one game. */
export const runActions = (state: GameState) => ({
  /** Starts a new game in the same city. Settings, records and the list of autosaves stay. */
  reset() {
    forgetFlight()
    Object.assign(state, newRun())
    state.gridHitVersion++
  },

  pauseGame() {
    state.isPaused = true
  },
  unpauseGame() {
    state.isPaused = false
  },

  setCurrentScore(score: number) {
    state.currentScore = score
  },
  incrementCluesReceived() {
    state.cluesReceived++
  },
  updateBestStreak(streak: number) {
    state.sessionBestStreak = Math.max(state.sessionBestStreak, streak)
    state.bestStreak = Math.max(state.bestStreak, streak)
  },
  recordBarrelRoll() {
    state.barrelRollDone = true
  },
  setCooRadius(radius: number) {
    state.cooRadius = radius
  },
  flashClueDirection(direction: string | null) {
    if (direction) state.clueDirectionFlash = { direction, seq: state.clueDirectionFlash.seq + 1 }
  },

  setMapPin(pin?: { worldX: number; worldZ: number } | null) {
    state.mapPin = pin ? { worldX: pin.worldX, worldZ: pin.worldZ } : null
  },
  clearMapPin() {
    state.mapPin = null
  },

  setHasFoundSoulmate(found: boolean) {
    state.hasFoundSoulmate = found
  },
  setGameOverDismissed(dismissed: boolean) {
    state.gameOverDismissed = dismissed
  },
  setTotalPlayTime(seconds: number) {
    state.totalPlayTime = seconds
  },
  setSoulmateGridSection(section: GridPoint | null) {
    state.soulmateGridSection = section
  },
  setDoveNudgeTarget(landmark: string | null) {
    state.doveNudgeTarget = landmark
  },
  setDateCompleted(completed: boolean) {
    state.dateCompleted = completed
  },

  updatePlayerPosition: (position: Vec3) => updatePlayerPosition(state, position),
  updatePlayerRotation: (rotation: Vec3) => updatePlayerRotation(state, rotation),
  updatePlayerVelocity: (velocity: Vec3) => updatePlayerVelocity(state, velocity),
  updatePlayerMouseHeightOffset: (offset: number) => updatePlayerMouseHeightOffset(state, offset),
})
