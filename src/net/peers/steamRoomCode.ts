import { i18n } from '@/i18n/i18n'

// Steam identifies lobbies by 64-bit numbers. Players type a code instead. Nearly all lobbies share the upper 32 bits,
// so that seven characters are enough for the rest. The codes of other lobbies have thirteen.

const STEAM_ROOM_CODE_ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
const BASE = BigInt(STEAM_ROOM_CODE_ALPHABET.length)
const STEAM_SHORT_CODE_LENGTH = 7
const STEAM_LONG_CODE_LENGTH = 13
const STEAM_LOBBY_HIGH_WORD = 0x01860000n
const MAX_ID = { [STEAM_SHORT_CODE_LENGTH]: 2n ** 32n - 1n, [STEAM_LONG_CODE_LENGTH]: 2n ** 64n - 1n }

const wrong = (what: 'steamLobbyInvalid' | 'steamCodeInvalid' | 'steamCodeMissing' | 'steamCodeShape') =>
  new Error(i18n.global.t(`multiplayer.${what}`))

export const normalizeRoomCode = (text: string): string => text.toUpperCase().replace(/[\s-]/g, '')

/** Checks the id of a lobby, and removes spaces around it and leading zeros. */
export function canonicalSteamLobbyId(text: string): string {
  const id = /^\d+$/.test(text.trim()) ? BigInt(text) : 0n
  if (id < 1n || id > MAX_ID[STEAM_LONG_CODE_LENGTH]) throw wrong('steamLobbyInvalid')
  return String(id)
}

export function steamLobbyIdToRoomCode(lobbyId: string): string {
  const id = BigInt(canonicalSteamLobbyId(lobbyId))
  if (id >> 32n === STEAM_LOBBY_HIGH_WORD) return encode(id & MAX_ID[STEAM_SHORT_CODE_LENGTH], STEAM_SHORT_CODE_LENGTH)
  return encode(id, STEAM_LONG_CODE_LENGTH).replace(/^(.{4})(.{4})/, '$1-$2-')
}

function encode(value: bigint, length: number): string {
  let code = ''
  for (let rest = value; code.length < length; rest /= BASE) code = STEAM_ROOM_CODE_ALPHABET[Number(rest % BASE)] + code
  return code
}

export function roomCodeToSteamLobbyId(code: string): string {
  const symbols = normalizeRoomCode(code)
  if (symbols.length !== STEAM_SHORT_CODE_LENGTH && symbols.length !== STEAM_LONG_CODE_LENGTH)
    throw wrong('steamCodeInvalid')
  let value = 0n
  for (const symbol of symbols) {
    const digit = STEAM_ROOM_CODE_ALPHABET.indexOf(symbol)
    value = value * BASE + BigInt(digit)
    if (digit < 0 || value > MAX_ID[symbols.length]) throw wrong('steamCodeInvalid')
  }
  if (symbols.length === STEAM_SHORT_CODE_LENGTH) return String((STEAM_LOBBY_HIGH_WORD << 32n) + value)
  if (value === 0n) throw wrong('steamCodeInvalid')
  return String(value)
}

/** Reads a lobby's id from what a player has typed: a code in any case, with spaces or hyphens, or the id itself. */
export function readLobbyId(typed: string): string {
  const text = typed.trim()
  if (!text) throw wrong('steamCodeMissing')
  if (/^\d{17,20}$/.test(text)) return canonicalSteamLobbyId(text)
  const { length } = normalizeRoomCode(text)
  if (length !== STEAM_SHORT_CODE_LENGTH && length !== STEAM_LONG_CODE_LENGTH) throw wrong('steamCodeShape')
  return roomCodeToSteamLobbyId(text)
}
