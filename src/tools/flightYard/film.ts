import { windSystem } from '@/core/wind'
import type { FlightYard } from './FlightYard'

/** A manoeuvre for a strip of pictures. Times are seconds from its start. */
interface Film {
  /** Keys that are pressed, with the times at which they go down and up. */
  keys: [code: string, down: number, up: number][]
  /** Time of the first picture. */
  from: number
  /** Time of the last picture. */
  to: number
}

const films: Record<string, Film> = {
  cruise: { keys: [], from: 0.2, to: 0.8 },
  turn: { keys: [['KeyA', 0.2, 2.4]], from: 0.2, to: 4 },
  reversal: {
    keys: [
      ['KeyA', 0.2, 1.8],
      ['KeyD', 1.8, 3.4],
    ],
    from: 1.4,
    to: 3.4,
  },
  dive: {
    keys: [
      ['ArrowDown', 0.2, 5],
      ['ArrowUp', 5, 7.5],
    ],
    from: 0.2,
    to: 8,
  },
  roll: {
    keys: [
      ['KeyD', 0.2, 0.26],
      ['KeyD', 0.32, 0.38],
    ],
    from: 0.35,
    to: 1.75,
  },
  clap: {
    keys: [
      ['KeyW', 0.2, 0.26],
      ['KeyW', 0.36, 1.4],
    ],
    from: 0.3,
    to: 1.4,
  },
  brake: { keys: [['KeyS', 0.2, 2.6]], from: 0.2, to: 4 },
}

const COLUMNS = 4
const ROWS = 2
const STEP = 1 / 60

/** Flies a manoeuvre with real key events on a simulated clock, and draws pictures of it side by side. */
export function shootFilm(yard: FlightYard, name: string): void {
  const film = films[name]
  if (!film) throw new Error(`There is no film "${name}", only ${Object.keys(films).join(', ')}.`)
  let time = -3 // starts early, so that the flight has settled
  performance.now = () => 10_000 + time * 1000
  windSystem.syncToSession(1) // the same wind in every film
  const width = Math.floor(innerWidth / COLUMNS)
  const height = Math.floor(innerHeight / ROWS)
  yard.resize(width, height)
  yard.renderer.setSize(width * COLUMNS, height * ROWS)
  yard.renderer.setScissorTest(true)

  const pictures = COLUMNS * ROWS
  for (let picture = 0; picture < pictures; picture++) {
    const due = film.from + ((film.to - film.from) * picture) / (pictures - 1)
    for (; time < due; time += STEP) {
      for (const [code, down, up] of film.keys) {
        if (isNow(down, time)) dispatchEvent(new KeyboardEvent('keydown', { code }))
        if (isNow(up, time)) dispatchEvent(new KeyboardEvent('keyup', { code }))
      }
      yard.step(STEP)
    }
    const x = (picture % COLUMNS) * width
    const y = (ROWS - 1 - Math.floor(picture / COLUMNS)) * height
    yard.renderer.setViewport(x, y, width, height)
    yard.renderer.setScissor(x, y, width, height)
    yard.draw()
  }
  document.title = 'done'
}

function isNow(moment: number, time: number): boolean {
  return moment >= time && moment < time + STEP
}
