import type { WebSocket } from 'ws'
import { logError } from './logError'
import type { TimeShare } from './TimeShare'

/**
 * Messages that a socket may send per second. A player sends some 25, and a hundred at once after a coo over a flock.
 */
const MESSAGES_A_SECOND = 400
/** Messages that may arrive at once, for example when a phone's line works again that was stuck for some seconds. */
const MESSAGES_AT_ONCE = 2000
/** How many messages may wait for their turn. Further ones aren't read until they have been handled. */
const MAX_WAITING = 20
/**
 * Bytes that may wait for a slow client. They occupy five times as much memory when they are small messages. A player who
 * loads its surroundings gets up to 200 kB at once.
 */
export const MAX_UNREAD = 2 ** 18
const PING_SECONDS = 3

/** Closes a socket at once, and ignores messages that it has already received. */
export const cutOff = (socket: WebSocket): void => socket.removeAllListeners('message').terminate()

/**
 * Handles a socket's messages when its address gets its turn. Cuts off a socket that sends too much or anything malformed,
 * leaves too much unread, or is silent for `patience` seconds. When an error occurs while one of its events is handled,
 * only this socket ends.
 */
export function guard(socket: WebSocket, patience: number, share: TimeShare): void {
  const emit = socket.emit.bind(socket)
  const waiting: (() => void)[] = []
  let messages = 0
  let silence = 0
  const second = setInterval(() => {
    messages = Math.max(0, messages - MESSAGES_A_SECOND)
    silence = waiting.length > 0 ? 0 : silence + 1
    if (silence > patience || socket.bufferedAmount > MAX_UNREAD) cutOff(socket)
    else if (silence % PING_SECONDS === 0) socket.ping()
  }, 1000)

  function handle(event: string | symbol, data: unknown[]) {
    try {
      emit(event, ...data)
    } catch (error) {
      logError(error)
      cutOff(socket)
    }
  }

  /** Handles one message. The next one waits until the address's other sockets have had their turn. */
  function next() {
    const act = waiting.shift()
    if (waiting.length > 0) share.do(next)
    else if (socket.isPaused) socket.resume()
    act?.()
  }

  function receive(event: string | symbol, data: unknown[]) {
    silence = 0
    if (++messages > MESSAGES_AT_ONCE || socket.bufferedAmount > MAX_UNREAD) return cutOff(socket)
    waiting.push(() => handle(event, data))
    if (waiting.length === 1) share.do(next)
    else if (waiting.length === MAX_WAITING) socket.pause()
  }

  /** Ends the socket when all has been handled that it had sent, unless it was cut off or has left a lot. */
  function close(data: unknown[]) {
    clearInterval(second)
    const rest = waiting.splice(0)
    const counts = rest.length <= MESSAGES_A_SECOND && socket.listenerCount('message') > 0
    if (counts) for (const act of rest) share.do(act)
    share.do(() => handle('close', data))
  }

  socket.emit = (event: string | symbol, ...data: unknown[]) => {
    // On a slow line, a ping waits behind other messages. So these count as answers too.
    if (event === 'message' || event === 'ping' || event === 'pong') receive(event, data)
    else if (event === 'close') close(data)
    else if (event === 'error')
      cutOff(socket) // a malformed frame, after which the library would go on reading
    else handle(event, data)
    return true
  }
}
