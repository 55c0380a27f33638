import { beforeEach, expect, test, vi } from 'vitest'
import { createShuffle } from './shuffle'

/** Stands in for howler's sounds without playing any. Tests decide when a sound is loaded and when it ends. */
class FakeHowl {
  static all: FakeHowl[] = []
  readonly #handlers: { event: string; handler: () => void }[] = []
  #state = 'loading'
  #isPlaying = false
  level: number
  speed = 1
  plays = 0

  constructor(
    readonly options: {
      src: string
      volume?: number
      html5?: boolean
      loop?: boolean
      onend?(): void
      onplay?(): void
    },
  ) {
    this.level = options.volume ?? 1
    if (options.onend) this.on('end', options.onend)
    if (options.onplay) this.on('play', options.onplay)
    FakeHowl.all.push(this)
  }
  on = (event: string, handler: () => void) => void this.#handlers.push({ event, handler })
  off = () => void this.#handlers.splice(0)
  emit = (event: string) => {
    for (const entry of [...this.#handlers]) if (entry.event === event) entry.handler()
  }
  state = () => this.#state
  playing = () => this.#isPlaying
  play() {
    this.plays++
    this.#isPlaying = true
    this.emit('play')
    return this.plays
  }
  pause = () => {
    this.#isPlaying = false
  }
  unload = () => {
    this.#state = 'unloaded'
    this.#isPlaying = false
  }
  fade = vi.fn()
  rate = (speed: number) => (this.speed = speed)
  volume(level?: number, id?: number) {
    if (level !== undefined && id === undefined) this.level = level
    return this.level
  }
  /** Finishes loading. Afterwards the sound plays, if it is meant to. */
  async load() {
    this.#state = 'loaded'
    this.emit('load')
    await vi.advanceTimersByTimeAsync(0)
  }
  end() {
    this.#isPlaying = false
    this.emit('end')
  }
}

const Howler = { volume: vi.fn() }
vi.mock('howler', () => ({ Howl: FakeHowl, Howler }))

let audio: typeof import('./AudioManager')
const stored = new Map<string, string>()

/** The page of a phone or a computer, which can be hidden. */
class FakePage extends EventTarget {
  hidden = false
  constructor(readonly isPhone: boolean) {
    super()
    vi.stubGlobal('document', this)
    vi.stubGlobal('matchMedia', () => ({ matches: isPhone }))
  }
  async hide(hidden = true) {
    this.hidden = hidden
    this.dispatchEvent(new Event('visibilitychange'))
    await vi.advanceTimersByTimeAsync(0)
  }
}

async function loadPage(): Promise<void> {
  vi.resetModules()
  FakeHowl.all = []
  audio = await import('./AudioManager')
  audio.wakeSound()
  audio.loadShortSounds()
}

beforeEach(async () => {
  vi.useFakeTimers()
  vi.unstubAllGlobals()
  stored.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  })
  new FakePage(false)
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

test('there is one title theme however often it is started, and another one right after a stop', async () => {
  audio.startTitleTheme()
  audio.startTitleTheme() // while the first one is loading
  const first = soundOf('title_screen_theme')
  await first.load()
  expect(first.plays).toBe(1)
  audio.setVolumeSetting('inGameSong', 70)
  expect(first.level).toBe(0.7)

  audio.playMenuStartSound()
  expect(first.fade).toHaveBeenCalledWith(0.7, 0, 1000)
  audio.startTitleTheme()
  const second = soundOf('title_screen_theme')
  expect(second).not.toBe(first)
  vi.advanceTimersByTime(1100)
  expect([first.state(), second.state()]).toEqual(['unloaded', 'loading'])

  audio.stopTitleTheme() // before the second one plays
  await second.load()
  expect(second.plays).toBe(0)
})

test('the looping title theme is ready when the streamed one ends', async () => {
  audio.startTitleTheme()
  const first = soundOf('title_screen_theme')
  await first.load()
  vi.advanceTimersByTime(60_000)
  const loop = soundOf('title_screen_theme')
  await loop.load()
  expect([loop === first, loop.plays]).toEqual([false, 0])
  audio.setVolumeSetting('inGameSong', 70)
  first.end()
  await vi.advanceTimersByTimeAsync(0)
  expect([first.state(), soundOf('title_screen_theme') === loop]).toEqual(['unloaded', true])
  expect([loop.plays, loop.level]).toEqual([1, 0.7])
})

test('the soundtrack goes from track to track until it is stopped', async () => {
  audio.startSoundtrack()
  const first = soundOf('flight-test')
  await first.load()
  audio.startSoundtrack()
  expect(soundOf('flight-test')).toBe(first)
  first.end()
  const second = soundOf('flight-test')
  expect(second.options.src).not.toBe(first.options.src)
  expect(first.state()).toBe('unloaded')
  await second.load()
  audio.stopSoundtrack()
  second.end()
  expect(soundOf('flight-test')).toBe(second)
})

test('music pauses while the page of a phone is hidden, and nothing begins; on a computer it plays on', async () => {
  for (const isPhone of [true, false]) {
    const page = new FakePage(isPhone)
    await loadPage()
    audio.startAmbientLoop()
    audio.startSoundtrack()
    const [wind, track] = [soundOf('wind-bed-loop'), soundOf('flight-test')]
    await wind.load()
    await page.hide()
    await track.load()
    audio.playBirdseedSound()
    expect([wind.playing(), track.playing(), soundOf('birdseed').plays > 0]).toEqual(Array(3).fill(!isPhone))
    await page.hide(false)
    expect([wind.playing(), track.playing()]).toEqual([true, true])
  }
})

test('music that has ended or was stopped stays silent when a phone shows the page again', async () => {
  const page = new FakePage(true)
  await loadPage()
  audio.startAmbientLoop()
  audio.startSoundtrack()
  const [wind, track] = [soundOf('wind-bed-loop'), soundOf('flight-test')]
  await Promise.all([wind.load(), track.load()])
  audio.setGameAudioEnabled(false)
  track.end()
  await page.hide()
  audio.stopAmbientLoop()
  await page.hide(false)
  expect([wind.playing(), track.playing(), track.state()]).toEqual([false, false, 'unloaded'])
})

test('where the volume of streamed sound cannot be changed, all music is decoded', async () => {
  class AppleAudio {
    get volume() {
      return 1
    }
    set volume(_: number) {}
  }
  vi.stubGlobal('Audio', AppleAudio)
  await loadPage()
  audio.startTitleTheme()
  audio.startSoundtrack()
  expect(soundOf('title_screen_theme').options).toMatchObject({ html5: false, loop: true })
  expect(soundOf('flight-test').options.html5).toBe(false)
})

test('sounds that start together are heard once', () => {
  for (let i = 0; i < 12; i++) audio.playBirdseedSound()
  expect(soundOf('birdseed').plays).toBe(1)
  vi.advanceTimersByTime(100)
  audio.playBirdseedSound()
  expect(soundOf('birdseed').plays).toBe(2)
})

test('the wind follows the flight, except for changes that nobody would hear', async () => {
  audio.setWindAmbience(0.5, 0)
  audio.startAmbientLoop()
  const wind = soundOf('wind-bed-loop')
  await wind.load()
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
