import { i18n } from '@/i18n/i18n'

// Steam names its lobbies by numbers of 64 bits. Players read out seven letters and digits instead, none of which looks
// like another: the lower half of the number. The upper half is the same for all lobbies, or nearly all: the others have
// thirteen.

const STEAM_ROOM_CODE_ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
const BASE = BigInt(STEAM_ROOM_CODE_ALPHABET.length)
const STEAM_SHORT_CODE_LENGTH = 7
const STEAM_LONG_CODE_LENGTH = 13
const STEAM_LOBBY_HIGH_WORD = 0x01860000n
const MOST = { [STEAM_SHORT_CODE_LENGTH]: 2n ** 32n - 1n, [STEAM_LONG_CODE_LENGTH]: 2n ** 64n - 1n }

const wrong = (what: 'steamLobbyInvalid' | 'steamCodeInvalid' | 'steamCodeMissing' | 'steamCodeShape') =>
  new Error(i18n.global.t(`multiplayer.${what}`))

export const normalizeRoomCode = (text: string): string => text.toUpperCase().replace(/[\s-]/g, '')

/** In one form, however many zeros lead it. */
export function canonicalSteamLobbyId(text: string): string {
  const id = /^\d+$/.test(text.trim()) ? BigInt(text) : 0n
  if (id < 1n || id > MOST[STEAM_LONG_CODE_LENGTH]) throw wrong('steamLobbyInvalid')
  return String(id)
}

export function steamLobbyIdToRoomCode(lobbyId: string): string {
  const id = BigInt(canonicalSteamLobbyId(lobbyId))
  if (id >> 32n === STEAM_LOBBY_HIGH_WORD) return encode(id & MOST[STEAM_SHORT_CODE_LENGTH], STEAM_SHORT_CODE_LENGTH)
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
    if (digit < 0 || value > MOST[symbols.length]) throw wrong('steamCodeInvalid')
  }
  if (symbols.length === STEAM_SHORT_CODE_LENGTH) return String((STEAM_LOBBY_HIGH_WORD << 32n) + value)
  if (value === 0n) throw wrong('steamCodeInvalid')
  return String(value)
}

/** What a player has typed: a code in any writing, or the number itself. */
export function readLobbyId(typed: string): string {
  const text = typed.trim()
  if (!text) throw wrong('steamCodeMissing')
  if (/^\d{17,20}$/.test(text)) return canonicalSteamLobbyId(text)
  const { length } = normalizeRoomCode(text)
  if (length !== STEAM_SHORT_CODE_LENGTH && length !== STEAM_LONG_CODE_LENGTH) throw wrong('steamCodeShape')
  return roomCodeToSteamLobbyId(text)
}
