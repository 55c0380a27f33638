import type { AssetBuilder } from '../builder'
import { chimes } from './chimes'
import { coos, sing } from './coos'
import { level, pieceLoudness, soundLoudness } from './loudness'
import { type Channels, encodeMp3 } from './mp3'
import { flock } from './music/flock'
import { fog } from './music/fog'
import { homeward } from './music/homeward'
import { river } from './music/river'
import { thermals } from './music/thermals'
import { title } from './music/title'
import { perform } from './orchestra'
import type { Piece } from './score'
import { beginCalmly } from './signal'
import { windBed } from './wind'

interface Sound {
  /** Loudness in LUFS. At the game's own volumes each kind has its place, the wind far below the music. */
  loudness: number
  loops?: boolean
  make(): Channels
}

/**
 * The coo of a pigeon. Answers are quieter than the player's own coo, since they come by the dozen, and since the lobby
 * plays one nine times as loud.
 */
const coo = (bird: keyof typeof coos): Sound => ({
  loudness: bird === 'player' ? -7.5 : -13.5,
  make: () => [sing(coos[bird])],
})
const chime = (name: keyof typeof chimes): Sound => ({ loudness: -18, make: () => perform(chimes[name]) })
const music = (piece: Piece): Sound => ({
  loudness: piece.loops ? -18 : -20,
  loops: piece.loops,
  make: () => perform(piece),
})

const sounds: Record<string, Sound> = {
  'playercoo.mp3': coo('player'),
  'replycoo1.mp3': coo('curious'),
  'replycoo2.mp3': coo('content'),
  'replycoo3.mp3': coo('busy'),
  'main-menu_start.mp3': chime('start'),
  'menu_back-to-main.mp3': chime('back'),
  'menu_map-select.mp3': chime('select'),
  'new-area-discover.mp3': chime('discover'),
  'birdseed.mp3': { ...chime('seed'), loudness: -21 },
  'soundtrack/title_screen_theme.mp3': music(title),
  'soundtrack/flight-test1.mp3': music(thermals),
  'soundtrack/flight-test2.mp3': music(river),
  'soundtrack/flight-test3.mp3': music(fog),
  'soundtrack/flight-test4.mp3': music(flock),
  'soundtrack/flight-test5.mp3': music(homeward),
  'soundtrack/wind-bed-loop.mp3': { loudness: -36, loops: true, make: windBed },
}

export const builder: AssetBuilder = {
  // Long sounds come first, so that a short one is the last to be finished.
  files: Object.keys(sounds)
    .map((name) => `audio/${name}`)
    .reverse(),
  async make(path) {
    const { loudness, loops, make } = sounds[path.slice('audio/'.length)]
    const channels = make()
    const measure = path.includes('soundtrack') ? pieceLoudness : soundLoudness
    level(channels, measure(channels), loudness)
    return encodeMp3(loops ? beginCalmly(channels) : channels, { loops })
  },
}
