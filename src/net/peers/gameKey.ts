import { randomRoomCode } from '../roomCodes'

const PART = 12

/** A game's key. Only those whom its host has let in have it. */
export const randomGameKey = (): string => randomRoomCode(3 * PART)

/** What of the key is told to whom, so that nobody who knows only the game's code can pass for one of its players. */
export const partsOf = (gameKey: string) => ({
  /** A player who comes back shows it first. */
  player: gameKey.slice(0, PART),
  /** The host answers with it, before it is believed. */
  host: gameKey.slice(PART, 2 * PART),
  /** Stands in the names under which later hosts are found. */
  room: gameKey.slice(2 * PART),
})
