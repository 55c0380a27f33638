import { expect, test } from 'vitest'
import { refusalText } from './refusal'

test.each([
  ['process iSh77XCWQ is not available.', 'Room not found. Check the code and try again.'],
  ['room "ABCDE" not found', 'Room not found. Check the code and try again.'],
  ['ABCDE is already full.', 'Failed to join game: it is full.'],
  ['room "ABCDE" is locked', 'Failed to join game: it is full.'],
  ['Failed to fetch', 'Cannot reach multiplayer signaling server.'],
])('the error "%s" is shown as "%s"', (message, text) => {
  expect(refusalText({ message }, 'multiplayer.failedJoin')).toBe(text)
})
