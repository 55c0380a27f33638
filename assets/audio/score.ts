import { type Chord, lead, midi } from './harmony'
import type { instruments } from './instruments'

export interface Part {
  play: keyof typeof instruments
  /** Decibels. */
  volume: number
  /** -1 left to 1 right. */
  pan?: number
  /** Share that goes into the room. */
  room?: number
  octave?: number
  /** The notes of a figure ring on until the chord changes. */
  pedal?: true
  /**
   * Notes with their beats, "A4:.5 F#5:2 E5:.5 | D5:3 |"; one beat where none is told, `_` for a rest.
   * Bars must add up.
   */
  melody?: string
  /**
   * A bar, or a few that take turns, in equal steps: `b` the chord's bass, 1 to 9 its voices from below (several at once:
   * "123"), `.` holds on, `_` is silent. Where the chord changes under a held note, it moves along.
   * For the rhythm: `d` a soft drum, `w` a knock on wood, `s` a shaker, `h` a brush, `f` a wing.
   */
  figure?: string
}

export interface Section {
  /** Bars of one chord or more. */
  chords: string
  parts: readonly Part[]
  /** Decibels at its beginning and its end. */
  swell?: readonly [from: number, to: number]
}

export interface Piece {
  /** Beats a minute. */
  tempo: number
  /** Beats in a bar. */
  beats: number
  sections: readonly Section[]
  /** Begins again without a pause. */
  loops?: true
  /** Seconds in which the last note and the room die away. */
  tail?: number
}

export interface Note {
  part: Part
  midi: number
  /** In beats from the beginning of the piece. */
  at: number
  beats: number
  /** Decibels. */
  force: number
}

const bars = (text: string) =>
  text
    .split('|')
    .map((bar) => bar.trim().split(/\s+/))
    .filter(([first]) => first)

export function notesOf({ sections, beats }: Piece): { notes: Note[]; length: number } {
  const notes: Note[] = []
  // All chords of the piece in one go: voices lead across sections too.
  const names = sections.flatMap(({ chords }) => bars(chords))
  const led = lead(names.flat())
  const harmony = names.map((bar) => led.splice(0, bar.length))
  let start = 0
  for (const { chords, parts, swell: [from, to] = [0, 0] } of sections) {
    const count = bars(chords).length
    const below = harmony.slice(start, start + count)
    for (const part of parts) {
      const played = part.melody ? melody(part.melody, count, beats) : figure(part, below, beats)
      for (const note of played) {
        const swell = from + ((to - from) * note.at) / (count * beats)
        const midi = note.midi + 12 * (part.octave ?? 0)
        notes.push({ ...note, part, midi, at: note.at + start * beats, force: swell + accent(note.at % beats) })
      }
    }
    start += count
  }
  return { notes, length: start * beats }
}

const accent = (beat: number) => (beat === 0 ? 0 : Number.isInteger(beat) ? -1.2 : -2.2)

type Played = Pick<Note, 'midi' | 'at' | 'beats'>

function melody(text: string, count: number, beats: number): Played[] {
  const notes: Played[] = []
  if (bars(text).length !== count) throw new Error(`score: a melody needs as many bars as its chords: ${text}`)
  for (const [number, bar] of bars(text).entries()) {
    let at = number * beats
    for (const token of bar) {
      const [name, length = '1'] = token.split(':')
      if (name !== '_') notes.push({ midi: midi(name), at, beats: Number(length) })
      at += Number(length)
    }
    if (Math.abs(at - (number + 1) * beats) > 1e-6)
      throw new Error(`score: ${bar.join(' ')} is no bar of ${beats} beats`)
  }
  return notes
}

function figure({ figure = '_', pedal }: Part, harmony: readonly Chord[][], beats: number): Played[] {
  const turns = bars(figure)
  const notes: Played[] = []
  for (const [bar, chords] of harmony.entries()) {
    // Steps fine enough to follow every change of chord.
    const written = turns[bar % turns.length]
    const fine = written.length % chords.length ? chords.length : 1
    const steps = written.flatMap((step) => [step, ...Array<string>(fine - 1).fill('.')])
    let held: { token: string; chord: Chord; notes: Played[] } | undefined
    for (const [number, step] of steps.entries()) {
      const index = Math.floor((number / steps.length) * chords.length)
      const chord = chords[index]
      const token = step === '.' && held?.chord !== chord ? held?.token : step
      if (token === '.' || token === undefined) {
        if (!pedal) for (const note of held?.notes ?? []) note.beats += beats / steps.length
        continue
      }
      const at = (bar + number / steps.length) * beats
      const length = pedal ? (bar + (index + 1) / chords.length) * beats - at : beats / steps.length
      const struck = token === '_' ? [] : [...token].map((sign) => ({ midi: voice(chord, sign), at, beats: length }))
      notes.push(...struck)
      held = { token, chord, notes: struck }
    }
  }
  return notes
}

const tools: Record<string, number> = { d: 36, w: 37, s: 42, h: 46, f: 47 }

function voice({ bass, voices }: Chord, sign: string): number {
  if (sign === 'b') return bass
  if (sign in tools) return tools[sign]
  const index = Number(sign) - 1
  return voices[index % voices.length] + 12 * Math.floor(index / voices.length)
}
