import type { Part, Piece } from './score'

/**
 * A sound of the menus. All play parts of the title theme's melody on the same few instruments, so that they belong
 * together.
 */
const chime = (beats: number, tail: number, parts: readonly Part[]): Piece => ({
  tempo: 300,
  beats,
  tail,
  sections: [{ chords: 'D', parts }],
})

export const chimes = {
  /** Starts a game: rising notes over six wing beats. */
  start: chime(4, 0.7, [
    { play: 'harp', volume: 0, pan: -0.2, melody: 'D4:.5 A4:.5 D5:.5 F#5:2.5' },
    { play: 'celesta', volume: -4, pan: 0.2, room: 0.5, melody: '_:1.5 A5:2.5' },
    { play: 'rhythm', volume: 4, figure: 'f f f f f f _ _' },
  ]),
  back: chime(2, 0.4, [
    { play: 'kalimba', volume: 0, melody: 'F#5:.5 A4:1.5' },
    { play: 'rhythm', volume: -2, figure: 'f _' },
  ]),
  select: chime(1, 0.3, [
    { play: 'kalimba', volume: 0, melody: 'D5:.25 A5:.75' },
    { play: 'rhythm', volume: -8, figure: 'w' },
  ]),
  /** Played when a new area is discovered: the first notes of the title theme, short, long, short. */
  discover: chime(4, 0.8, [
    { play: 'celesta', volume: 0, pan: 0.1, room: 0.45, melody: 'A5:.5 F#6:1.5 E6:2' },
    { play: 'harp', volume: -2, pan: -0.2, melody: 'D4:.5 A4:.5 D5:1 A5:2' },
  ]),
  /** Played when a seed is picked up: two pecks, and two rising notes. */
  seed: chime(1.5, 0.2, [
    { play: 'rhythm', volume: -2, figure: 'w _ w _ _ _' },
    { play: 'kalimba', volume: 0, melody: '_:.5 A5:.25 D6:.75' },
  ]),
} satisfies Record<string, Piece>
