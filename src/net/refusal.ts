import { i18n } from '@/i18n/i18n'

/** Patterns in the errors of servers and libraries, each with the key of the text that players see. */
const REASONS: [sign: RegExp, text: string][] = [
  [/lobby-full|already full|is locked/, 'multiplayer.lobbyFull'],
  [/server-full/, 'multiplayer.serverFull'],
  [/game-in-progress/, 'multiplayer.gameInProgress'],
  [/too-many-codes/, 'multiplayer.tooManyCodes'],
  [/peer-unavailable|not found|process \S+ is not available/, 'multiplayer.roomNotFound'],
  [/server-error/, 'multiplayer.serverError'],
  [/network|fetch|offline|ProgressEvent/i, 'multiplayer.serverNotReached'],
]

/** Tells a player why a room can't be opened or joined. `otherwise` is the text's key for errors without a message. */
export function refusalText(error: { type?: string; message?: string }, otherwise: string): string {
  const { type = '', message = '' } = error
  const [, text] = REASONS.find(([sign]) => sign.test(`${type} ${message}`)) ?? []
  return text ? i18n.global.t(text) : message || i18n.global.t(otherwise)
}
