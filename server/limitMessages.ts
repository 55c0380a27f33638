import type { WebSocket } from 'ws'

/** A player sends some 25, and a coo over a flock a hundred at once. */
const MESSAGES_A_SECOND = 400

/** What waits in the line isn't read either. */
export const cutOff = (socket: WebSocket): void => socket.removeAllListeners('message').terminate()

/** Whoever sends more is cut off. */
export function limitMessages(socket: WebSocket): void {
  let count = 0
  const second = setInterval(() => {
    count = 0
  }, 1000)
  socket.on('close', () => clearInterval(second))
  socket.on('message', () => {
    if (++count > MESSAGES_A_SECOND) cutOff(socket)
  })
}
