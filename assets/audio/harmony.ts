const letters: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }

/** Notes of each kind of chord, in semitones above the root. */
const qualities: Record<string, readonly number[]> = {
  '': [0, 4, 7],
  add9: [0, 4, 7, 14],
  6: [0, 4, 7, 9],
  69: [0, 4, 7, 9, 14],
  maj7: [0, 4, 7, 11],
  maj9: [0, 4, 7, 11, 14],
  7: [0, 4, 7, 10],
  9: [0, 4, 7, 10, 14],
  '7sus4': [0, 5, 7, 10],
  '9sus4': [0, 5, 7, 10, 14],
  m: [0, 3, 7],
  m6: [0, 3, 7, 9],
  m7: [0, 3, 7, 10],
  m9: [0, 3, 7, 10, 14],
}

function pitchClass(name: string): number {
  const [, letter, accidental] = /^([A-G])([#b]?)$/.exec(name) ?? []
  if (!letter) throw new Error(`score: no note is called ${name}`)
  return (letters[letter] + (accidental === '#' ? 1 : accidental === 'b' ? 11 : 0)) % 12
}

/** The MIDI number of a note: 78 for "F#5". Middle C is C4, 60. */
export function midi(name: string): number {
  const octave = Number(name.slice(-1))
  const note = name.slice(0, -1)
  return 12 * (octave + 1) + pitchClass(note) + (note === 'Cb' ? -12 : 0)
}

export interface Chord {
  /** MIDI number of the lowest note, in the register of a bass. */
  bass: number
  /** MIDI numbers of the other notes, upwards, as close together as possible. */
  voices: readonly number[]
}

const lowestBass = 33 // the MIDI number of A1
const middle = 62 // D4, around which the chords' upper notes lie

/** Turns names of chords into notes, so that each voice moves to the next chord by the shortest way. */
export function lead(names: readonly string[]): Chord[] {
  let before: readonly number[] | undefined
  return names.map((name) => {
    const [, root, quality, , under = root] = /^([A-G][#b]?)([^/]*)(\/(.+))?$/.exec(name) ?? []
    const steps = qualities[quality]
    if (!steps) throw new Error(`score: unknown chord ${name}`)
    // The bass plays the root, so chords of five notes leave it out above.
    const upper = (steps.length > 4 ? steps.slice(1) : steps).map((step) => (pitchClass(root) + step) % 12)
    const last = before
    const voices = positions(upper)
      .map((notes) => ({ notes, cost: distance(notes, last) + (rubs(notes) ? 3 : 0) }))
      .reduce((best, next) => (next.cost < best.cost ? next : best)).notes
    before = voices
    return { bass: lowestBass + ((pitchClass(under) - lowestBass + 120) % 12), voices }
  })
}

/** Whether two voices are a semitone apart, which sounds sour when they ring together. */
const rubs = (notes: readonly number[]) => notes.some((note, i) => note - notes[i - 1] === 1)

/** Every way to play these notes close together, around the middle of the piano. */
function positions(classes: readonly number[]): number[][] {
  const sorted = [...classes].sort((a, b) => a - b)
  return [48, 60].flatMap((octave) =>
    sorted.map((_, first) =>
      sorted.map((_, i) => octave + sorted[(first + i) % sorted.length] + (first + i >= sorted.length ? 12 : 0)),
    ),
  )
}

/** How far the voices move from the last chord, and how far they end up from the middle. */
function distance(notes: readonly number[], before: readonly number[] | undefined): number {
  const centre = notes.reduce((sum, note) => sum + note, 0) / notes.length
  const moved = before
    ? notes.reduce((sum, note) => sum + Math.min(...before.map((other) => Math.abs(other - note))), 0) / notes.length
    : 0
  return moved + 0.35 * Math.abs(centre - middle)
}
