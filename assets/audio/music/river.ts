import type { Piece } from '../score'

const ripples = 'b 2 3 5 3 2 | b 2 3 4 6 4 | b 1 3 5 4 3 | b 2 4 5 . 3'

const verse = 'Fmaj7 | G/F | Em7 | Am7 | Dm9 | G9sus4 | Cmaj9 | Cmaj9'

const boatSong = `
  _ C5 E5:3 D5    | B4:3 D5:3        | _ B4 D5:3 G5 | E5:3 C5:3     |
  _ A4 C5:3 E5    | D5:3 C5:2 A4     | B4 C5 D5:4   | G4:4 _:2      |`

/** Music for flying down a river at noon. Its middle part is in another key. */
export const river: Piece = {
  tempo: 168, // quavers: two slow beats a bar
  beats: 6,
  sections: [
    {
      chords: 'Fmaj7 | G/F | Fmaj7 | G/F',
      swell: [-6, -1],
      parts: [
        { play: 'harp', volume: -4, pan: 0.25, figure: ripples, pedal: true },
        { play: 'pad', volume: -21, figure: '123', room: 0.5 },
      ],
    },
    {
      chords: verse,
      parts: [
        { play: 'flute', volume: -5, pan: -0.15, room: 0.45, melody: boatSong },
        { play: 'harp', volume: -6, pan: 0.3, figure: ripples, pedal: true },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
        { play: 'pad', volume: -21, figure: '1234', room: 0.5 },
      ],
    },
    {
      chords: 'Abmaj7 | Bb6 | Gm7 | Cm7 | Fm9 | Bb9sus4 | Ebmaj7 | G7sus4',
      swell: [0, 2],
      parts: [
        {
          play: 'piano',
          volume: 1,
          pan: -0.1,
          melody: `_ Eb5 G5:3 F5 | D5:3 F5:3    | _ D5 F5:3 Bb5 | G5:3 Eb5:3 |
                   _ C5 Eb5:3 G5 | F5:3 Eb5:2 C5 | D5 Eb5 G5:4  | C5:3 D5:3  |`,
        },
        { play: 'strings', volume: -20, figure: '123', room: 0.5 },
        { play: 'harp', volume: -6, pan: 0.3, figure: ripples, pedal: true },
        { play: 'bass', volume: -6, figure: 'b . . b . .', room: 0 },
        { play: 'rhythm', volume: -2, pan: -0.3, figure: '_ _ _ h _ _' },
      ],
    },
    {
      chords: verse,
      swell: [1, 0],
      parts: [
        { play: 'flute', volume: -5, pan: -0.15, room: 0.45, melody: boatSong },
        // The piano answers in the song's pauses.
        {
          play: 'piano',
          volume: -4,
          pan: 0.15,
          octave: 1,
          melody: '_:5 G4 | _:3 B4:2 D5 | _:6 | _:3 G4 B4 C5 | _:6 | _:4 D5 E5 | _:3 E5 D5 B4 | _:2 D5 C5 B4 G4 |',
        },
        {
          play: 'strings',
          volume: -13,
          room: 0.5,
          melody: 'A3:6 | B3:6 | G3:6 | C4:6 | D4:6 | C4:3 D4:3 | E4:6 | D4:6 |',
        },
        { play: 'harp', volume: -7, pan: 0.3, figure: ripples, pedal: true },
        { play: 'bass', volume: -6, figure: 'b . . b . .', room: 0 },
        { play: 'rhythm', volume: -3, pan: -0.3, figure: 's _ s h _ s' },
      ],
    },
    {
      chords: 'Fmaj7 | Fm6 | Cmaj9/E | Dm7 | Fmaj7 | Fm6 | Cmaj9 | Cmaj9',
      swell: [0, -6],
      parts: [
        {
          play: 'piano',
          volume: -1,
          pan: -0.1,
          melody:
            '_ C5 E5:3 D5 | D5:3 C5:3 | _ B4 D5:3 G5 | F5:3 E5:3 | _ C5 E5:3 D5 | Ab4:3 C5:3 | B4 C5 D5:4 | G4:6 |',
        },
        { play: 'harp', volume: -7, pan: 0.3, figure: ripples, pedal: true },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
        { play: 'pad', volume: -20, figure: '1234', room: 0.5 },
      ],
    },
  ],
}
