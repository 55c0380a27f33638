/** Characters of room codes. Those that are easily confused, such as O and 0, are left out. */
const SYMBOLS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

// Browsers and phones can't play together. The length of a code tells which of them the game is for.
export const PEER_CODE_LENGTH = 6
export const SERVER_CODE_LENGTH = 5
/** Longest code that a player may type on Steam: the id of a lobby, in digits. */
export const STEAM_CODE_LENGTH = 20

export const randomRoomCode = (length: number): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => SYMBOLS[byte % SYMBOLS.length]).join('')
