import { EventEmitter } from 'node:events'
import { Peer } from 'peerjs'
import { expect, test, vi } from 'vitest'
import { limitSignals } from './limitSignals'

test('a player learns only some addresses for a connection, and nothing about unknown ones', () => {
  expect(Peer.prototype).toHaveProperty('_storeMessage') // a method of PeerJS that is replaced, though it is private
  const peer = new EventEmitter()
  limitSignals(peer as never)
  const handleMessage = vi.fn()
  const connection = { handleMessage }
  peer.emit('connection', connection)
  for (let i = 0; i < 1000; i++) for (const type of ['CANDIDATE', 'ANSWER']) connection.handleMessage({ type })
  expect(handleMessage.mock.calls).toEqual(Array(100).fill([{ type: 'CANDIDATE' }]))
})
