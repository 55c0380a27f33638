import type { WebSocket } from 'ws'
import { logError } from './logError'

/**
 * Messages that a socket may send per second. A player sends some 25, and a hundred at once after a coo over a flock.
 */
const MESSAGES_A_SECOND = 400
/**
 * Bytes that may wait for a slow client. A player who comes back gets the state of the game, which has some 100 kB, and
 * 2 MB once pigeons were hit all over Tokyo.
 */
export const MAX_UNREAD = 2 ** 22
const PING_SECONDS = 3

/** Closes a socket at once, and ignores messages that it has already received. */
export const cutOff = (socket: WebSocket): void => socket.removeAllListeners('message').terminate()

/**
 * Cuts off a socket that sends too much, leaves too much unread, or is silent for `patience` seconds. When an error
 * occurs while one of its events is handled, only this socket ends.
 */
export function guard(socket: WebSocket, patience: number): void {
  const emit = socket.emit.bind(socket)
  let messages = 0
  let silence = 0
  const second = setInterval(() => {
    messages = 0
    silence++
    if (silence > patience || socket.bufferedAmount > MAX_UNREAD) cutOff(socket)
    else if (silence % PING_SECONDS === 0) socket.ping()
  }, 1000)
  socket.emit = (event: string | symbol, ...data: unknown[]) => {
    if (event === 'error') return true // a malformed frame, after which the socket closes by itself
    if (event === 'close') clearInterval(second)
    // On a slow line, a ping waits behind other messages. So these count as answers too.
    if (event === 'message' || event === 'pong') silence = 0
    const isTooMuch = event === 'message' && (++messages > MESSAGES_A_SECOND || socket.bufferedAmount > MAX_UNREAD)
    try {
      if (!isTooMuch) return emit(event, ...data)
    } catch (error) {
      logError(error)
    }
    cutOff(socket)
    return true
  }
}
