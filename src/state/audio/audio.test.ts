import { beforeEach, expect, test, vi } from 'vitest'
import { createShuffle } from './shuffle'

/** Stands in for howler's sounds without playing any. Tests decide when a sound is loaded and when it ends. */
class FakeHowl {
  static all: FakeHowl[] = []
  readonly handlers = new Map<string, () => void>()
  level: number
  speed = 1
  state: 'loading' | 'playing' | 'unloaded' = 'loading'
  plays = 0

  constructor(readonly options: { src: string; volume: number; onend?(): void; onplay?(): void }) {
    this.level = options.volume
    if (options.onend) this.handlers.set('end', options.onend)
    if (options.onplay) this.handlers.set('play', options.onplay)
    FakeHowl.all.push(this)
  }
  on = (event: string, handler: () => void) => this.handlers.set(event, handler)
  off = () => this.handlers.clear()
  emit = (event: string) => this.handlers.get(event)?.()
  play = () => ++this.plays
  playing = () => this.state === 'playing'
  unload = () => (this.state = 'unloaded')
  fade = vi.fn()
  rate = (speed: number) => (this.speed = speed)
  volume(level?: number, id?: number) {
    if (level !== undefined && id === undefined) this.level = level
    return this.level
  }
  /** The file has loaded and begins to play. */
  begin() {
    this.state = 'playing'
    this.emit('play')
  }
}

const Howler = { volume: vi.fn() }
vi.mock('howler', () => ({ Howl: FakeHowl, Howler }))

let audio: typeof import('./AudioManager')
const stored = new Map<string, string>()

async function loadPage(): Promise<void> {
  vi.resetModules()
  FakeHowl.all = []
  audio = await import('./AudioManager')
  audio.wakeSound()
  audio.loadShortSounds()
}

beforeEach(async () => {
  vi.useFakeTimers()
  stored.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  })
  await loadPage()
})

const soundOf = (name: string) => FakeHowl.all.findLast(({ options }) => options.src.includes(name)) as FakeHowl

test('the volume of a group scales the defaults of its members, and is stored', async () => {
  const coo = vi.fn()
  audio.setPlayerCooVolumeListener(coo)
  audio.setVolumeSetting('soundEffects', 20)
  audio.setVolumeSetting('soundEffects', 50)
  audio.setVolumeSetting('voice', 0)
  expect(soundOf('new-area-discover').level).toBe(0.18) // 17.5 %, rounded
  expect(soundOf('birdseed').level).toBe(0.26)
  expect(coo.mock.calls[0]).toEqual([0.35])
  expect(coo).toHaveBeenLastCalledWith(0)
  await loadPage()
  expect(audio.getVolumeSetting('areaDiscoverSound')).toBe(18)
  expect(soundOf('replycoo2').level).toBe(0)
})

test.each([
  [undefined, 1],
  ['{"master":25}', 0.25],
  ['{"master":150}', 1],
  ['{"master":"loud"}', 1],
  ['{', 1],
])('with the stored volumes %s the master volume is %d', async (text, volume) => {
  if (text) stored.set('dunmerrow_volume_settings_v3', text)
  await loadPage()
  expect(Howler.volume).toHaveBeenLastCalledWith(volume)
  expect(audio.getVolumeSetting('birdseedSound')).toBe(52)
})

test('there is one title theme however often it is started, and another one right after a stop', () => {
  audio.startTitleTheme()
  audio.startTitleTheme() // while the first one is loading
  const first = soundOf('title_screen_theme')
  expect(first.plays).toBe(1)
  first.begin()
  audio.setVolumeSetting('inGameSong', 70)
  expect(first.level).toBe(0.7)

  audio.playMenuStartSound()
  expect(first.fade).toHaveBeenCalledWith(0.7, 0, 1000)
  audio.startTitleTheme()
  const second = soundOf('title_screen_theme')
  expect(second).not.toBe(first)
  vi.advanceTimersByTime(1100)
  expect([first.state, second.state]).toEqual(['unloaded', 'loading'])

  audio.stopTitleTheme() // before the second one plays
  expect([second.state, second.handlers.size]).toEqual(['unloaded', 0])
})

test('the looping title theme is ready when the streamed one ends', () => {
  audio.startTitleTheme()
  const first = soundOf('title_screen_theme')
  first.begin()
  vi.advanceTimersByTime(60_000)
  const loop = soundOf('title_screen_theme')
  expect([loop === first, loop.plays]).toEqual([false, 0])
  audio.setVolumeSetting('inGameSong', 70)
  first.emit('end')
  expect([first.state, soundOf('title_screen_theme') === loop, loop.plays, loop.level]).toEqual([
    'unloaded',
    true,
    1,
    0.7,
  ])
})

test('the soundtrack goes from track to track until it is stopped', () => {
  audio.startSoundtrack()
  const first = soundOf('flight-test')
  first.begin()
  audio.startSoundtrack()
  expect(soundOf('flight-test')).toBe(first)
  first.emit('end')
  const second = soundOf('flight-test')
  expect(second.options.src).not.toBe(first.options.src)
  expect(first.state).toBe('unloaded')
  second.begin()
  audio.stopSoundtrack()
  second.emit('end')
  expect(soundOf('flight-test')).toBe(second)
})

test('sounds that start together are heard once', () => {
  for (let i = 0; i < 12; i++) audio.playBirdseedSound()
  expect(soundOf('birdseed').plays).toBe(1)
  vi.advanceTimersByTime(100)
  audio.playBirdseedSound()
  expect(soundOf('birdseed').plays).toBe(2)
})

test('the wind follows the flight, except for changes that nobody would hear', () => {
  audio.setWindAmbience(0.5, 0)
  audio.startAmbientLoop()
  const wind = soundOf('wind-bed-loop')
  wind.begin()
  expect([wind.level, wind.speed]).toEqual([0.62, 1.11])
  audio.setWindAmbience(0.503, 0.003)
  expect(wind.speed).toBe(1.11)
  audio.setWindAmbience(Number.NaN, Number.NaN)
  expect([wind.level, wind.speed]).toEqual([1, 1])
})

test('no sound starts while game audio is off', () => {
  audio.setGameAudioEnabled(false)
  audio.startTitleTheme()
  audio.startSoundtrack()
  audio.playBirdseedSound()
  expect(soundOf('soundtrack')).toBeUndefined()
  expect(soundOf('birdseed').plays).toBe(0)
})

test('every track comes once before any comes again, and never one twice in a row', () => {
  const next = createShuffle(5)
  let last = -1
  for (let round = 0; round < 200; round++) {
    const dealt = Array.from({ length: 5 }, next)
    expect(new Set(dealt).size).toBe(5)
    expect(dealt[0]).not.toBe(last)
    last = dealt[4]
  }
})
