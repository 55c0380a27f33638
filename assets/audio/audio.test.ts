import { expect, test } from 'vitest'
import { pieceLoudness, soundLoudness } from './loudness'
import { encodeMp3, sampleRate } from './mp3'
import { flock } from './music/flock'
import { fog } from './music/fog'
import { homeward } from './music/homeward'
import { river } from './music/river'
import { thermals } from './music/thermals'
import { notesOf, type Part } from './score'

const play = (part: Partial<Part>, chords = 'C | F G') => {
  const sections = [{ chords, parts: [{ play: 'piano', volume: 0, ...part } as const] }]
  return notesOf({ tempo: 60, beats: 4, sections }).notes.map(({ midi, at, beats }) => [midi, at, beats])
}

test.each<[string, Partial<Part>, number[][]]>([
  [
    'a melody has lengths and rests',
    { melody: 'C4:1.5 _:.5 F#4 Bb3 | C4:4' },
    [
      [60, 0, 1.5],
      [66, 2, 1],
      [58, 3, 1],
      [60, 4, 4],
    ],
  ],
  [
    'a held bass moves with the chord',
    { figure: 'b' },
    [
      [36, 0, 4],
      [41, 4, 2],
      [43, 6, 2],
    ],
  ],
  [
    'figures take turns',
    { figure: 'b _ | _ b' },
    [
      [36, 0, 2],
      [43, 6, 2],
    ],
  ],
  [
    'a pedal holds until the chord changes',
    { figure: 'b b _ _', pedal: true },
    [
      [36, 0, 4],
      [36, 1, 3],
      [41, 4, 2],
      [41, 5, 1],
    ],
  ],
])('%s', (_, part, notes) => {
  expect(play(part)).toEqual(notes)
})

test('voices move to the next chord by the shortest way', () => {
  const chords = play({ figure: '123' }, 'C | Am | F | G').map(([midi]) => midi)
  for (let i = 3; i < chords.length; i++) expect(Math.abs(chords[i] - chords[i - 3])).toBeLessThanOrEqual(4)
})

test.each([
  ['C4:3 | C4:4', 'no bar of 4 beats'],
  ['C4:4', 'as many bars'],
  ['H4:4 | C4:4', 'no note is called H'],
])('%s is refused', (melody, reason) => {
  expect(() => play({ melody })).toThrow(reason)
})

test('every flight piece lasts a minute or more', () => {
  for (const piece of [thermals, river, fog, flock, homeward])
    expect((notesOf(piece).length * 60) / piece.tempo).toBeGreaterThan(60)
})

test('loudness is measured as the broadcast standard says', () => {
  const tone = Float32Array.from(
    { length: 3 * sampleRate },
    (_, i) => 10 ** (-23 / 20) * Math.sin((2 * Math.PI * 997 * i) / sampleRate),
  )
  expect(pieceLoudness([tone, tone])).toBeCloseTo(-23, 1)
  expect(soundLoudness([tone])).toBeCloseTo(-23, 1)
})

test('an encoded file tells how many samples to trim', async () => {
  const file = Buffer.from(await encodeMp3([new Float32Array(100_000).fill(0.1)]))
  const tag = file.indexOf('Xing')
  const trimmed = file.readUIntBE(file.indexOf('LAME3.100') + 21, 3)
  expect(file.readUInt32BE(tag + 8) * 1152 - (trimmed >> 12) - (trimmed & 4095)).toBe(100_000)
  expect(file.readUInt32BE(tag + 12)).toBe(file.length)
})
