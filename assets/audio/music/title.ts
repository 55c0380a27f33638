import type { Piece } from '../score'

/** The title theme's melody: the rhythm of a pigeon's call, short, long, short, as a slow waltz. */
const call = `
  A4:.5 F#5:2 E5:.5 | D5:2 A4        | B4:.5 G5:2 F#5:.5 | E5:3        |
  C#5:.5 A5:2 E5:.5 | F#5:2 D5       | E5:.5 G5:1.5 F#5  | E5:2 _      |`

const callHome = `
  A4:.5 F#5:2 E5:.5 | D5:2 A4        | B4:.5 G5:2 F#5:.5 | E5:3        |
  C#5:.5 A5:2 E5:.5 | F#5:1.5 E5:.5 D5 | G4:.5 B4:1.5 C#5 | D5:3       |`

const verse = 'D | Bm7 | Gadd9 | A7sus4 | F#m7 | Bm7 | Em7 | A7sus4 A7'

const rocking = '1 2 3 4 3 2 | 1 3 2 4 5 3'

export const title: Piece = {
  tempo: 80,
  beats: 3,
  loops: true,
  sections: [
    {
      chords: verse,
      swell: [-4, -1],
      parts: [
        { play: 'piano', volume: 0, pan: 0.1, melody: call },
        { play: 'piano', volume: -13, pan: -0.2, figure: 'b . 2 3 4 3 | b . 1 3 2 .', pedal: true },
        { play: 'pad', volume: -22, figure: '123', room: 0.5 },
      ],
    },
    {
      chords: verse,
      parts: [
        { play: 'piano', volume: 0, pan: 0.1, melody: call },
        { play: 'harp', volume: -9, pan: -0.35, figure: rocking, pedal: true },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
        { play: 'pad', volume: -20, figure: '123', room: 0.5 },
        {
          play: 'strings',
          volume: -11,
          room: 0.5,
          melody: 'A3:3 | B3:3 | D4:3 | E4:3 | E4:2 C#4 | D4:3 | G4:3 | E4:1.5 C#4:1.5 |',
        },
      ],
    },
    {
      // The middle part moves to the subdominant, with one dark chord (Gm6) before the way back.
      chords: 'Gmaj7 | A/G | F#m7 | Bm7 | Em7 | Gm6 | D/F# | A7sus4',
      swell: [0, 2],
      parts: [
        {
          play: 'flute',
          volume: -6,
          pan: 0.2,
          room: 0.45,
          melody: `B4:.5 D5:2 F#5:.5 | E5:2 C#5 | A4:.5 C#5:2 E5:.5 | D5:3 |
                   G5:.5 B5:2 A5:.5  | Bb5:1.5 G5:.5 E5 | F#5:.5 A5:2 F#5:.5 | E5:2 D5 |`,
        },
        { play: 'harp', volume: -8, pan: -0.35, figure: rocking, pedal: true },
        { play: 'celesta', volume: -17, pan: 0.5, octave: 1, room: 0.6, figure: '_ _ 3 _ 4 _' },
        { play: 'bass', volume: -6, figure: 'b', room: 0 },
        { play: 'strings', volume: -20, figure: '123', room: 0.5 },
      ],
    },
    {
      chords: 'D | Bm7 | Gadd9 | A7sus4 | F#m7 | Bm7 | Em7 A7 | Dadd9',
      swell: [2, -1],
      parts: [
        { play: 'piano', volume: 1, pan: 0.1, melody: callHome },
        { play: 'strings', volume: -10, room: 0.5, octave: -1, melody: callHome },
        { play: 'harp', volume: -9, pan: -0.35, figure: rocking, pedal: true },
        { play: 'bass', volume: -6, figure: 'b', room: 0 },
        { play: 'pad', volume: -19, figure: '123', room: 0.5 },
      ],
    },
    {
      // The ending: only the melody's first two notes are left, quieter each time.
      chords: 'Gmaj7 | Dadd9 | Gm6 | A7sus4',
      swell: [-2, -6],
      parts: [
        { play: 'celesta', volume: -8, pan: 0.3, room: 0.6, melody: 'A4:.5 F#5:2.5 | _:3 | G4:.5 E5:2.5 | _:3 |' },
        { play: 'piano', volume: -11, pan: -0.2, figure: 'b . 2 3 4 .', pedal: true },
        { play: 'pad', volume: -20, figure: '123', room: 0.5 },
      ],
    },
  ],
}
