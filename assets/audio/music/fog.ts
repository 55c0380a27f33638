import type { Piece } from '../score'

const drift = 'Am9 | Em7 | Fmaj9 | Cmaj7/E | Dm7 | Am7/C | Bbmaj7 | E7sus4'

const lantern = `
  _ E5 B5:2     | G5:1.5 D5:.5 _:2 | _ C5 A5:2 | G5:1.5 E5:.5 B4:2 |
  _ D5 F5:1.5 E5:.5 | C5:3 _       | _ D5 F5 A5 | B4:4             |`

/** Music for flying through fog: few notes and long echoes, with a bright ending in A major. */
export const fog: Piece = {
  tempo: 66,
  beats: 4,
  sections: [
    {
      chords: 'Am9 | Fmaj9',
      swell: [-4, 0],
      parts: [
        { play: 'pad', volume: -14, figure: '1234', room: 0.6 },
        { play: 'celesta', volume: -9, pan: 0.4, octave: 1, room: 0.7, figure: '_ _ 4 _ _ 2 _ _' },
      ],
    },
    {
      chords: drift,
      parts: [
        { play: 'piano', volume: 0, pan: -0.1, room: 0.5, melody: lantern },
        { play: 'pad', volume: -15, figure: '1234', room: 0.6 },
        { play: 'bass', volume: -8, figure: 'b', room: 0.1 },
      ],
    },
    {
      chords: drift,
      swell: [0, 2],
      parts: [
        {
          play: 'strings',
          volume: -8,
          room: 0.6,
          melody: 'E4:2 D4 B3 | D4:4 | C4:2 A4:2 | G4:3 E4 | F4:2 D4:2 | E4:4 | F4:2 D4:2 | E4:4 |',
        },
        // The celesta follows the tune a bar later and an octave higher, like an echo.
        {
          play: 'celesta',
          volume: -9,
          pan: 0.45,
          octave: 1,
          room: 0.7,
          melody: '_:4 | _ E5 B4:2 | _:4 | _ C5 G4:2 | _:4 | _ C5 E5:2 | _:4 | _ B4 D5:2 |',
        },
        { play: 'piano', volume: -9, pan: -0.25, room: 0.5, figure: 'b . 2 3 4 . 3 .', pedal: true },
        { play: 'pad', volume: -17, figure: '1234', room: 0.6 },
        { play: 'bass', volume: -7, figure: 'b', room: 0.1 },
      ],
    },
    {
      chords: 'Fmaj9 | Dm6 | Amaj9 | Dm6/A | Amaj9',
      swell: [1, -5],
      parts: [
        {
          play: 'piano',
          volume: 0,
          pan: -0.1,
          room: 0.5,
          melody: '_ C5 A5:2 | F5:1.5 D5:.5 B4:2 | _ C#5 G#5:2 | F5:1.5 D5:.5 B4:2 | C#5:4 |',
        },
        { play: 'celesta', volume: -11, pan: 0.4, octave: 1, room: 0.7, figure: '_ _ 4 _ _ 2 _ _' },
        { play: 'pad', volume: -15, figure: '1234', room: 0.6 },
        { play: 'bass', volume: -8, figure: 'b', room: 0.1 },
      ],
    },
  ],
}
