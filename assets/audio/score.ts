import { type Chord, lead, midi } from './harmony'
import type { instruments } from './instruments'

export interface Part {
  play: keyof typeof instruments
  /** Volume in decibels. */
  volume: number
  /** Position from -1, left, to 1, right. */
  pan?: number
  /** Share of the sound that goes into the reverb. */
  room?: number
  /** Octaves by which the part is played higher than written. */
  octave?: number
  /** Whether the notes of a figure ring on until the chord changes. */
  pedal?: true
  /**
   * Notes with their beats, "A4:.5 F#5:2 E5:.5 | D5:3 |". Without a number a note has one beat; `_` is a rest. Every
   * bar must be full.
   */
  melody?: string
  /**
   * A bar in equal steps, or a few bars that take turns: `b` the chord's bass, 1 to 9 its voices from below (several at
   * once: "123"), `.` holds the last notes, `_` is silent. Where the chord changes under held notes, they move along.
   * In percussion: `d` a soft drum, `w` a knock on wood, `s` a shaker, `h` a brush, `f` a wing beat.
   */
  figure?: string
}

export interface Section {
  /** Bars, each of one chord or more: "Em7 | Am7 D7". */
  chords: string
  parts: readonly Part[]
  /** Volume at the beginning and at the end of the section, decibels. */
  swell?: readonly [from: number, to: number]
}

export interface Piece {
  /** Beats a minute. */
  tempo: number
  /** Beats in a bar. */
  beats: number
  sections: readonly Section[]
  /** Whether it begins again without a pause. */
  loops?: true
  /** Seconds in which the last note and the reverb fade. */
  tail?: number
}

export interface Note {
  part: Part
  midi: number
  /** Beats from the beginning of the piece. */
  at: number
  beats: number
  /** Volume in decibels, added to that of the part. */
  force: number
}

const bars = (text: string) =>
  text
    .split('|')
    .map((bar) => bar.trim().split(/\s+/))
    .filter(([first]) => first)

export function notesOf({ sections, beats }: Piece): { notes: Note[]; length: number } {
  const notes: Note[] = []
  // The chords of all sections together, so that voices also move smoothly from one section to the next.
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

/** Decibels that are added to a note for its place in the bar. */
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
    // Steps that are fine enough for every change of chord.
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
