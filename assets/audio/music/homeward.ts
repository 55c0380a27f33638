import type { Piece } from '../score'

const verse = 'Dm7 | Gm7 | C7 | Fmaj7 | Bbmaj7 | Gm7 | A7sus4 | A7'

const evening = `
  A4:.5 F5:2 E5:.5 | D5:2 Bb4      | G4:.5 E5:2 D5:.5 | C5:2 A4   |
  F4:.5 D5:2 C5:.5 | Bb4:2 G4      | A4:.5 D5:1.5 E5  | C#5:3     |`

const strum = 'b _ 123 _ 123 _ | b _ 123 . 12 3'

/** Music for flying home in the evening: the title theme's melody in minor, which turns to major in the last bars. */
export const homeward: Piece = {
  tempo: 92,
  beats: 3,
  sections: [
    {
      chords: 'Dm7 | Gm7 | Dm7 | A7sus4',
      swell: [-5, -1],
      parts: [
        { play: 'harp', volume: -6, pan: -0.2, figure: 'b . 1 2 3 2', pedal: true },
        { play: 'pad', volume: -21, figure: '123', room: 0.5 },
      ],
    },
    {
      chords: verse,
      parts: [
        { play: 'strings', volume: -5, room: 0.4, octave: -1, melody: evening },
        { play: 'harp', volume: -8, pan: -0.3, figure: strum },
        { play: 'bass', volume: -8, figure: 'b', room: 0 },
      ],
    },
    {
      chords: verse,
      swell: [0, 1],
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: evening },
        {
          play: 'strings',
          volume: -12,
          room: 0.5,
          melody: 'F4:3 | D4:3 | E4:3 | E4:2 C4 | D4:3 | D4:2 F4 | E4:3 | E4:3 |',
        },
        { play: 'harp', volume: -8, pan: -0.3, figure: strum },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
      ],
    },
    {
      chords: 'Fmaj7 | C/E | Dm7 | Bbmaj7 | F/A | Gm7 | Bbm6 | C7sus4',
      swell: [0, 3],
      parts: [
        {
          play: 'flute',
          volume: -5,
          pan: 0.2,
          room: 0.45,
          melody: `A5:.5 C6:1.5 A5 | G5:2 E5   | F5:.5 A5:1.5 F5   | D5:3    |
                   C5:.5 F5:1.5 A5 | Bb5:2 G5  | F5:.5 Db5:1.5 Bb4 | C5:2 F5 |`,
        },
        { play: 'harp', volume: -7, pan: -0.3, figure: '1 2 3 4 3 2', pedal: true },
        { play: 'strings', volume: -19, figure: '123', room: 0.5 },
        { play: 'bass', volume: -6, figure: 'b', room: 0 },
        { play: 'rhythm', volume: -3, pan: 0.3, figure: '_ _ h _ s _' },
      ],
    },
    {
      chords: verse,
      swell: [2, 0],
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: evening },
        { play: 'strings', volume: -9, room: 0.5, octave: -1, melody: evening },
        { play: 'harp', volume: -8, pan: -0.3, figure: strum },
        { play: 'bass', volume: -6, figure: 'b', room: 0 },
        { play: 'rhythm', volume: -3, pan: 0.3, figure: '_ _ h _ s _' },
      ],
    },
    {
      chords: 'Bbmaj7 | Gm6 | Dadd9 | Gm6/D | Dadd9 | Dadd9',
      swell: [0, -6],
      parts: [
        {
          play: 'piano',
          volume: 0,
          pan: 0.15,
          melody: 'F4:.5 D5:2 C5:.5 | Bb4:2 G4 | A4:.5 F#5:2 E5:.5 | D5:2 Bb4 | A4:.5 F#5:2 E5:.5 | D5:3 |',
        },
        { play: 'harp', volume: -8, pan: -0.3, figure: 'b . 1 2 3 2', pedal: true },
        { play: 'pad', volume: -19, figure: '123', room: 0.5 },
        { play: 'bass', volume: -8, figure: 'b', room: 0 },
      ],
    },
  ],
}
