/** None looks like another, read out or written down. */
const SYMBOLS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** Browsers meet in rooms with these codes, phones in those of the server: the length tells them apart. */
export const PEER_CODE_LENGTH = 6
export const SERVER_CODE_LENGTH = 5
/** The longest that a player types on Steam: the number of a lobby. */
export const STEAM_CODE_LENGTH = 20

export const randomRoomCode = (length: number): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => SYMBOLS[byte % SYMBOLS.length]).join('')
