import { mulberry32, type Random } from '@/core/prng'
import { type Instrument, instruments } from './instruments'
import type { Channels } from './mp3'
import { reverb } from './reverb'
import { type Note, notesOf, type Piece } from './score'
import { decibels, fade, samples } from './signal'

/** Plays a piece. As with real players, every note comes a little early or late. */
export function perform(piece: Piece): Channels {
  const { tail = 4 } = piece
  const { notes, length } = notesOf(piece)
  const beat = 60 / piece.tempo
  const slowing = piece.loops ? length : Math.max(0, length - 2 * piece.beats)
  // Time of a beat in seconds. The last two bars slow down.
  const clock = (at: number) => beat * (at + 0.02 * Math.max(0, at - slowing) ** 2)
  const size = samples(clock(length) + (piece.loops ? 0 : tail))
  const stage = [0, 1, 2, 3].map(() => new Float32Array(size)) // left, right, and both again for the reverb
  const random = mulberry32(size)
  const tones = new Map<string, Float32Array>()

  for (const note of notes) {
    const instrument: Instrument = instruments[note.part.play]
    const seconds = clock(note.at + note.beats) - clock(note.at)
    const sides: (0 | 1)[] = instrument.wide ? [0, 1] : [0]
    for (const side of sides) {
      const key = [note.part.play, note.midi, side, instrument.struck ? '' : seconds.toFixed(3)].join()
      const tone = tones.get(key) ?? instrument.tone(note.midi, seconds, side)
      tones.set(key, tone)
      const pan = (note.part.pan ?? 0) + (instrument.wide ? 1.5 * side - 0.75 : 0)
      place(stage, tone, { loops: piece.loops, start: samples(clock(note.at)), seconds, pan, note, instrument, random })
    }
  }

  const wet = reverb([stage[2], stage[3]], { loops: piece.loops })
  const mix = [0, 1].map((side) => stage[side].map((value, i) => value + wet[side][i]))
  if (!piece.loops) for (const channel of mix) fade(channel, 0.002, tail / 2)
  return mix
}

interface Placing {
  loops?: true
  start: number
  seconds: number
  pan: number
  note: Note
  instrument: Instrument
  random: Random
}

function place(
  stage: Float32Array[],
  tone: Float32Array,
  { loops, start, seconds, pan, note, instrument, random }: Placing,
) {
  const [left, right, leftRoom, rightRoom] = stage
  const size = left.length
  const { part } = note
  const force = note.force + 2 * random() - 1
  const gain = 0.1 * decibels(part.volume + force)
  const angle = ((Math.max(-1, Math.min(1, pan)) + 1) * Math.PI) / 4
  const toLeft = gain * Math.cos(angle)
  const toRight = gain * Math.sin(angle)
  const room = part.room ?? 0.25
  // A note that is struck softly has fewer overtones.
  const touch = instrument.struck ? Math.min(1, 0.55 * decibels(force * 1.5)) : 1
  const held = instrument.struck ? samples(seconds) : tone.length
  const quieter = 0.01 ** (1 / samples(instrument.release))
  const end = Math.min(tone.length, held + 2 * samples(instrument.release))
  let at = start + samples(0.012 * random())
  let damper = 1
  let heard = 0
  for (let i = 0; i < end; i++, at++) {
    if (at >= size) {
      if (!loops) break
      at -= size // the end of a loop rings on in its beginning
    }
    if (i > held) damper *= quieter
    heard += touch * (tone[i] - heard)
    const value = damper * heard
    left[at] += toLeft * value
    right[at] += toRight * value
    leftRoom[at] += room * toLeft * value
    rightRoom[at] += room * toRight * value
  }
}
