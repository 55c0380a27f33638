import type { WebSocket } from 'ws'

/**
 * Messages that a socket may send per second. A player sends some 25, and a hundred at once after a coo over a flock.
 */
const MESSAGES_A_SECOND = 400
/** Bytes that may wait for a slow client. The state of a game has some 100 kB, and a few times more after hours. */
export const MAX_UNREAD = 2 ** 21

/** Closes a socket at once, and ignores messages that it has already received. */
export const cutOff = (socket: WebSocket): void => socket.removeAllListeners('message').terminate()

/**
 * Closes a socket as soon as it sends more than `MESSAGES_A_SECOND`, or leaves more than `MAX_UNREAD` waiting in the
 * server's memory. Malformed frames close it too: they are not logged, so that nobody can fill the disk with them.
 */
export function limitMessages(socket: WebSocket): void {
  socket.removeAllListeners('error').on('error', () => {}) // without a listener, an error would end the process
  let count = 0
  const second = setInterval(() => {
    count = 0
    if (socket.bufferedAmount > MAX_UNREAD) cutOff(socket)
  }, 1000)
  socket.on('close', () => clearInterval(second))
  socket.on('message', () => {
    if (++count > MESSAGES_A_SECOND || socket.bufferedAmount > MAX_UNREAD) cutOff(socket)
  })
}
