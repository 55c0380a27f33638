/*
 * Runs a channel on a fake clock over a stub connection and checks what `onClose` is told when
 * that connection closes.
 */
import { EventEmitter } from 'node:events'
import { afterEach, expect, test, vi } from 'vitest'
import { PeerChannel } from './PeerChannel'

afterEach(() => vi.useRealTimers())

test('a player who closes a connection after an interruption may still be there', () => {
  vi.useFakeTimers()
  /** Closes a connection that was silent for some seconds, and then worked again for some. */
  const isMaybeThere = (silent: number, working: number) => {
    const connection = Object.assign(new EventEmitter(), { open: true, send() {}, close() {} })
    const onClose = vi.fn()
    new PeerChannel(connection as never, 1000, { onRecord() {}, onClose })
    vi.advanceTimersByTime(1000 * silent)
    for (let second = 0; second < working; second++) {
      connection.emit('data', '')
      vi.advanceTimersByTime(1000)
    }
    connection.emit('close')
    return onClose.mock.lastCall?.[0]
  }
  // Eleven seconds exceed the 4-second silence limit but not the 12-second timeout, so the emitted
  // close ends the channel. One second after the return still counts as interrupted, five do not.
  expect([isMaybeThere(0, 20), isMaybeThere(11, 0), isMaybeThere(11, 1), isMaybeThere(11, 5)]).toEqual([
    false,
    true,
    true,
    false,
  ])
})
