import { randomRoomCode } from '../roomCodes'

const PART = 12

/** Makes the secret key of a game. The host gives it only to players whom it has admitted. */
export const randomGameKey = (): string => randomRoomCode(3 * PART)

/**
 * Splits a game's key into three secrets, each for one use. With them, players and hosts recognise one another after a
 * lost connection, and nobody can take their place who knows only the game's code.
 */
export const partsOf = (gameKey: string) => ({
  /** Sent by a returning player to prove that it was in the game. */
  player: gameKey.slice(0, PART),
  /** Sent by the host to prove to a returning player that it hosts this game. */
  host: gameKey.slice(PART, 2 * PART),
  /** Part of the room names of later hosts, so that only players of this game can find them. */
  room: gameKey.slice(2 * PART),
})
