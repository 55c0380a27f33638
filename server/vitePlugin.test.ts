import { expect, test } from 'vitest'
import { checkSettings } from './vitePlugin'

test.each([
  [
    'VITE_GAME_SERVER',
    ['', 'wss://a.org/game', 'ws://localhost:2567', 'https://a.org'],
    ['a.org', 'wss//a.org', 'localhost:2567', 'htps://a.org'],
  ],
  [
    'VITE_ICE_SERVERS',
    [
      '',
      '[]',
      '[{"urls":["stun:a.org","stun:b.org:3478"]},{"urls":"turn:a.org?transport=tcp","username":"u","credential":"c"}]',
    ],
    [
      'stun:a.org',
      '{"urls":"stun:a.org"}',
      '[{"urls":"stun:a.org"}',
      '[{"url":"stun:a.org"}]',
      '[{"urls":"stun://a.org"}]',
      '[{"urls":"turn:a.org"}]',
    ],
  ],
])('a build refuses wrong values of %s, and no right ones', (name, right, wrong) => {
  for (const value of right) expect(() => checkSettings({ [name]: value }), value).not.toThrow()
  for (const value of wrong) expect(() => checkSettings({ [name]: value }), value).toThrow(name)
})
