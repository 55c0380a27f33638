import type { Piece } from '../score'

const verse = 'Gmaj9 | Em7 | Cmaj9 | D9sus4 | Gmaj7/B | Cmaj9 | Am9 | D9sus4'

const rising = `
  _ D5:.5 B5:2 A5:.5    | G5:2 F#5 D5           | _ E5:.5 G5:2 D5:.5 | A4:3 _            |
  _ D5:.5 B5:1.5 D6     | B5:1.5 G5:.5 E5:2     | _ C5:.5 E5:1.5 B4  | A4:3 _            |`

const picking = '1 3 2 4 3 5 4 2 | 1 3 2 4 . 5 3 2 | 1 2 4 3 5 4 3 2 | 1 3 4 . 5 . 3 2'

/** Music for flying on a warm morning, when the air begins to rise. */
export const thermals: Piece = {
  tempo: 88,
  beats: 4,
  sections: [
    {
      chords: 'Gmaj9 | Cmaj9 | Gmaj9 | Cmaj9 D9sus4',
      swell: [-5, -1],
      parts: [
        { play: 'harp', volume: -4, pan: -0.25, figure: picking, pedal: true },
        { play: 'pad', volume: -21, figure: '1234', room: 0.5 },
      ],
    },
    {
      chords: verse,
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: rising },
        { play: 'harp', volume: -7, pan: -0.3, figure: picking, pedal: true },
        { play: 'bass', volume: -7, figure: 'b . . . . . b .', room: 0 },
        { play: 'pad', volume: -21, figure: '1234', room: 0.5 },
      ],
    },
    {
      chords: 'Em7 | Bm7 | Cmaj7 | G/B | Am7 | Cm6 | G/D | D7sus4 D7',
      swell: [-1, 2],
      parts: [
        {
          play: 'flute',
          volume: -6,
          pan: 0.2,
          room: 0.45,
          melody: `E5 F#5:.5 G5:2.5 | F#5:1.5 D5:.5 B4:2 | E5 G5:.5 B5:2.5    | A5:1.5 G5:.5 D5:2 |
                   C5 E5:.5 A5:2.5  | G5:1.5 Eb5:.5 C5:2 | B4 D5:.5 G5:2.5    | G5:2 F#5:2        |`,
        },
        { play: 'strings', volume: -21, figure: '123', room: 0.5 },
        { play: 'harp', volume: -7, pan: -0.3, figure: picking, pedal: true },
        { play: 'bass', volume: -6, figure: 'b . . . . . b .', room: 0 },
        { play: 'rhythm', volume: 0, pan: 0.3, figure: 's _ s s s _ s s' },
      ],
    },
    {
      chords: verse,
      swell: [1, 0],
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: rising },
        {
          play: 'strings',
          volume: -12,
          room: 0.5,
          melody: 'B3:4 | D4:4 | E4:2 G4:2 | A4:4 | F#4:4 | E4:2 D4:2 | E4:4 | D4:2 E4:2 |',
        },
        { play: 'celesta', volume: -16, pan: 0.55, octave: 1, room: 0.6, figure: '_ _ _ 4 _ _ 3 _' },
        { play: 'harp', volume: -7, pan: -0.3, figure: picking, pedal: true },
        { play: 'bass', volume: -6, figure: 'b . . . . . b .', room: 0 },
        { play: 'rhythm', volume: 0, pan: 0.3, figure: 's _ s s s _ s s' },
      ],
    },
    {
      chords: 'Cmaj9 | G/B | Am9 D9sus4 | Gmaj9 | Gmaj9',
      swell: [-1, -5],
      parts: [
        {
          play: 'piano',
          volume: -1,
          pan: 0.15,
          melody: '_ E5:.5 G5:2 D5:.5 | B4:3 _ | _ C5:.5 E5:1.5 A4 | B4:4 | _ D5:.5 B5:2.5 |',
        },
        { play: 'harp', volume: -7, pan: -0.3, figure: picking, pedal: true },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
        { play: 'pad', volume: -20, figure: '1234', room: 0.5 },
      ],
    },
  ],
}
