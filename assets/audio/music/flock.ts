import type { Piece } from '../score'

const verse = 'Eb69 | Eb69 | Cm7 | Cm7 | Abmaj9 | Abmaj9 | Bb9sus4 | Bb9sus4'

/** A rhythm like pigeons' flight: three wing beats, then a glide. */
const wings = '1 3 4 . 2 3 5 . | 1 3 4 . 5 . 3 2'

const chase = `
  G4:.5 Bb4:.5 Eb5:2 D5     | _ Bb4:.5 C5:2.5      | G4:.5 C5:.5 Eb5:2 F5 | _ Eb5:.5 C5:2.5     |
  C5:.5 Eb5:.5 G5:2 F5      | _ Eb5:.5 Bb4:2.5     | C5:.5 Eb5:.5 F5:3    | _:4                 |`

/** Music for flying with the flock: light and a little quick. */
export const flock: Piece = {
  tempo: 104,
  beats: 4,
  sections: [
    {
      chords: 'Eb69 | Eb69 | Abmaj9 | Bb9sus4',
      swell: [-5, -1],
      parts: [
        { play: 'kalimba', volume: -3, pan: -0.2, figure: wings, room: 0.35 },
        { play: 'pad', volume: -22, figure: '1234', room: 0.5 },
      ],
    },
    {
      chords: verse,
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: chase },
        { play: 'kalimba', volume: -6, pan: -0.3, figure: wings, room: 0.35 },
        { play: 'bass', volume: -6, figure: 'b . . b . . b .', room: 0 },
        { play: 'rhythm', volume: 0, pan: 0.25, figure: 's s s s s s s s' },
      ],
    },
    {
      chords: 'Abmaj7 | Bb/Ab | Gm7 | Cm7 | Fm7 | Gm7 | Abmaj9 | Bb9sus4',
      swell: [0, 2],
      parts: [
        {
          play: 'strings',
          volume: -7,
          room: 0.45,
          melody: `C5:3 Eb5 | D5:3 Bb4 | Bb4:3 D5 | C5:2 Eb5 G5 | Ab5:3 G5 | F5:2 D5:2 | Eb5:3 C5 | F5:4 |`,
        },
        { play: 'harp', volume: -7, pan: 0.35, figure: '1 2 3 4 5 4 3 2', pedal: true },
        { play: 'kalimba', volume: -8, pan: -0.3, figure: wings, room: 0.35 },
        { play: 'bass', volume: -5, figure: 'b . . b . . b .', room: 0 },
        { play: 'rhythm', volume: 0, pan: 0.25, figure: 's s s s s s s s' },
        { play: 'rhythm', volume: -5, figure: 'd _ _ _ d _ _ w' },
      ],
    },
    {
      chords: verse,
      swell: [2, 0],
      parts: [
        { play: 'piano', volume: 0, pan: 0.15, melody: chase },
        // The flute follows half a bar later.
        {
          play: 'flute',
          volume: -11,
          pan: -0.35,
          room: 0.5,
          melody: `_:2 G5:.5 Bb5:1.5 | D5:2 _:2 | _:2 G5:.5 C6:1.5 | Bb5:2 G5:2 | _:2 Eb5:.5 G5:1.5 | Bb5:2 G5:2 | _:2 Eb5:.5 F5:1.5 | D5:4 |`,
        },
        { play: 'pad', volume: -20, figure: '1234', room: 0.5 },
        { play: 'kalimba', volume: -6, pan: -0.3, figure: wings, room: 0.35 },
        { play: 'bass', volume: -5, figure: 'b . . b . . b .', room: 0 },
        { play: 'rhythm', volume: 0, pan: 0.25, figure: 's s s s s s s s' },
        { play: 'rhythm', volume: -5, figure: 'd _ _ _ d _ _ w' },
      ],
    },
    {
      chords: 'Abmaj9 | Gm7 | Fm7 | Bb9sus4 | Abmaj9 | Abmaj9 | Eb69 | Eb69',
      swell: [0, -6],
      parts: [
        {
          play: 'piano',
          volume: 0,
          pan: 0.15,
          melody: `C5:.5 Eb5:.5 G5:2 F5 | _ D5:.5 Bb4:2.5 | Ab4:.5 C5:.5 Eb5:2 G5 | F5:4 |
                   C5:.5 Eb5:.5 G5:2 F5 | _ Eb5:.5 Bb4:2.5 | G4:.5 Bb4:.5 Eb5:3   | _:4  |`,
        },
        { play: 'kalimba', volume: -6, pan: -0.3, figure: wings, room: 0.35 },
        { play: 'bass', volume: -7, figure: 'b', room: 0 },
        { play: 'pad', volume: -19, figure: '1234', room: 0.5 },
      ],
    },
  ],
}
