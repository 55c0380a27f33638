import { Howl, Howler, type HowlOptions } from 'howler'
import { buildType } from '@/core/build'
import { fileAddress } from '@/core/fileAddress'
import { pick } from '@/core/prng'
import { isPutAway, LongSound } from './LongSound'
import { createShuffle } from './shuffle'
import { changeVolume, type VolumeKey, volumes } from './volumes'

export { getVolumeSetting, VOLUME_DEFAULTS } from './volumes'

const FADE_MS = 1000
/** Volume of the coo for a new player: about 6 dB above the title's music, to be heard without startling anybody. */
const LOUD_REPLY_COO = 0.45
const isPhone = buildType === 'mobile'

let isEnabled = true
let isAwake = false

/** Switched off, no sound starts any more; those that are playing go on. */
export function setGameAudioEnabled(enabled: boolean): void {
  isEnabled = enabled
}

/** Options of a sound. A missing file stays silent, with one warning. */
const soundOptions = (file: string, options: Partial<HowlOptions>): HowlOptions => ({
  src: fileAddress(`audio/${file}.mp3`),
  onloaderror: (_id, reason) => {
    if (!Howler.noAudio) console.warn(`No sound from ${file}.mp3:`, reason)
  },
  ...options,
})

// Short sounds are loaded before they are needed, so that they play without delay.

/**
 * Least time between two starts of the same sound. Sounds that start together add up, and a landmark pulls a dozen seeds
 * into the bird at once.
 */
const LEAST_PAUSE_MS = 60
const lastStarts = new WeakMap<Howl, number>()

class ShortSound {
  readonly #files: string[]
  #choice: Howl[] | null = null

  constructor(
    readonly key: VolumeKey,
    ...files: string[]
  ) {
    this.#files = files
  }

  get choice(): Howl[] {
    this.#choice ??= this.#files.map((file) => new Howl(soundOptions(file, { volume: volumes[this.key] / 100 })))
    return this.#choice
  }
}

const menuStart = new ShortSound('menuStartSound', 'main-menu_start')
const menuBack = new ShortSound('menuBackSound', 'menu_back-to-main')
const mapSelect = new ShortSound('mapSelectSound', 'menu_map-select')
const areaDiscover = new ShortSound('areaDiscoverSound', 'new-area-discover')
const birdseed = new ShortSound('birdseedSound', 'birdseed')
const replyCoo = new ShortSound('npcReplyCoo', 'replycoo1', 'replycoo2', 'replycoo3')
const ownCoo = new ShortSound('voice', 'playercoo')
const shortSounds = [menuStart, menuBack, mapSelect, areaDiscover, birdseed, replyCoo]

function play({ choice }: ShortSound, volume?: number): void {
  if (!isEnabled || isPutAway()) return
  const sound = pick(choice)
  const now = performance.now()
  if (now - (lastStarts.get(sound) ?? Number.NEGATIVE_INFINITY) < LEAST_PAUSE_MS) return
  lastStarts.set(sound, now)
  const id = sound.play()
  if (volume !== undefined) sound.volume(volume, id)
}

export function playMenuStartSound(): void {
  if (isEnabled) stopTitleTheme()
  play(menuStart)
}
export const playMenuBackSound = (): void => play(menuBack)
export const playMapSelectSound = (): void => play(mapSelect)
export const playAreaDiscoverSound = (): void => play(areaDiscover)
export const playBirdseedSound = (): void => play(birdseed)
export const playReplyCoo = (): void => play(replyCoo)
/** Plays a coo that is easily heard, when another player has joined. */
export const playReplyCooLoud = (): void => play(replyCoo, LOUD_REPLY_COO)

/** Plays a coo for a click where nothing else happens. The file of the player's own coo is twice as loud as the others. */
export function playRandomCoo(): void {
  const volume = (0.5 * volumes.voice) / 100
  if (Math.random() < 0.25) play(ownCoo, volume / 2)
  else play(replyCoo, volume)
}

// Music and wind

/**
 * Browsers of iPhones and iPads play streamed sound at full volume, whatever is set. They show it by changing the volume
 * of this element back to 1, soon after the page has loaded.
 */
const volumeProbe = globalThis.Audio && Object.assign(new Audio(), { volume: 0.5 })
const canStream = () => volumeProbe?.volume !== 1

/**
 * Creates music or wind. Sounds that play once are streamed, since a decoded minute takes 23 MB of memory. Loops are
 * decoded first, or there would be a gap; only the app for phones streams them, too. On iPhones and iPads all sounds are
 * decoded: up to 36 MB for a track, which is freed when it ends, and 10 MB for the wind. Decoding holds up no frame.
 */
const createLongSound = (file: string, options: Partial<HowlOptions>) =>
  new LongSound(soundOptions(`soundtrack/${file}`, { html5: canStream() && (isPhone || !options.loop), ...options }))

/**
 * Fades a sound out, or in the app for phones just stops it, and unloads it. Callers drop their reference at once, so that
 * another one can start meanwhile.
 */
function fadeAway(sound: LongSound | null): void {
  if (!sound) return
  sound.off() // removes handlers that would still start it later
  if (isPhone || !sound.playing()) {
    sound.unload()
    return
  }
  sound.fade(sound.volume(), 0, FADE_MS)
  setTimeout(() => sound.unload(), FADE_MS)
}

/** When the looping title theme is decoded: after the busy start of the page, and well before the theme first ends. */
const UNPACK_THEME_AFTER_MS = 40_000

let theme: LongSound | null = null
let isThemeWanted = false
/** The decoded theme, which loops without a gap. It is prepared while the streamed one plays, and follows its end. */
let themeLoop: LongSound | null = null
let unpacking: ReturnType<typeof setTimeout> | undefined

export function startTitleTheme(): void {
  isThemeWanted = true
  if (isEnabled && isAwake) theme ??= playTheme()
}

function playTheme(): LongSound {
  const loop = isPhone || !canStream()
  if (!loop) unpacking = setTimeout(unpackTheme, UNPACK_THEME_AFTER_MS)
  return createLongSound('title_screen_theme', {
    loop,
    volume: volumes.titleScreenTheme / 100,
    onend() {
      if (loop) return
      theme?.unload()
      theme = themeLoop ?? unpackTheme()
      themeLoop = null
      theme.volume(volumes.titleScreenTheme / 100)
      theme.start()
    },
  }).start()
}

function unpackTheme(): LongSound {
  themeLoop = createLongSound('title_screen_theme', { loop: true })
  return themeLoop
}

export function stopTitleTheme(): void {
  isThemeWanted = false
  clearTimeout(unpacking)
  themeLoop?.unload()
  themeLoop = null
  fadeAway(theme)
  theme = null
}

let track: LongSound | null = null
const nextTrack = createShuffle(5)

export function startSoundtrack(): void {
  if (!track?.playing()) playNextTrack()
}

function playNextTrack(): void {
  track?.off()
  track?.unload()
  track = isEnabled ? createTrack().start() : null
}

const createTrack = () =>
  createLongSound(`flight-test${nextTrack() + 1}`, { volume: volumes.inGameSong / 100, onend: playNextTrack })

export function stopSoundtrack(): void {
  fadeAway(track)
  track = null
}

let wind: LongSound | null = null
const air = { intensity: 0, level: 1 }

/** Applies volume and speed of the wind, once it plays: before that howler would queue every change of every frame. */
function blow(): void {
  if (!wind?.playing()) return
  wind.volume((volumes.ambientLoop / 100) * (0.62 + 0.38 * air.level))
  wind.rate(1 + 0.22 * air.intensity)
}

export function startAmbientLoop(): void {
  if (isEnabled) wind ??= createLongSound('wind-bed-loop', { loop: true, volume: 0, onplay: blow }).start()
}

/** Sets speed and volume of the wind, both 0 to 1. Call it in every frame: tiny changes are ignored. */
export function setWindAmbience(intensity: number, level = 1): void {
  const i = Number.isFinite(intensity) ? Math.min(1, Math.max(0, intensity)) : 0
  const l = Number.isFinite(level) ? Math.min(1, Math.max(0, level)) : 1
  if (Math.abs(i - air.intensity) < 0.004 && Math.abs(l - air.level) < 0.004) return
  air.intensity = i
  air.level = l
  blow()
}

export function stopAmbientLoop(): void {
  fadeAway(wind)
  wind = null
  air.intensity = 0
  air.level = 1
}

// Volumes

let onPlayerCooVolume: ((volume: number) => void) | undefined

/** The player's coo is played elsewhere: `listener` gets its volume, 0 to 1, at once and after every change. */
export function setPlayerCooVolumeListener(listener: (volume: number) => void): void {
  onPlayerCooVolume = listener
  listener(volumes.playerCoo / 100)
}

/** Changes and stores a volume, also for sounds that are playing. */
export function setVolumeSetting(key: VolumeKey, percent: number): void {
  changeVolume(key, percent)
  setMasterVolume()
  for (const { key, choice } of shortSounds) {
    for (const sound of choice) sound.volume(volumes[key] / 100)
  }
  theme?.volume(volumes.titleScreenTheme / 100)
  track?.volume(volumes.inGameSong / 100)
  blow()
  onPlayerCooVolume?.(volumes.playerCoo / 100)
}

function setMasterVolume(): void {
  const { master } = volumes
  Howler.volume(Number.isFinite(master) ? Math.min(100, Math.max(0, master)) / 100 : 1)
}

/** Starts to load sounds. Call it after the first picture, so that sounds don't delay it. */
export function wakeSound(): void {
  isAwake = true
  setMasterVolume()
  document.addEventListener('visibilitychange', () => {
    for (const sound of [theme, track, wind]) void sound?.settle()
  })
  if (isThemeWanted) startTitleTheme()
}

/** Call it when the page has nothing more urgent to read. What is asked for earlier comes then. */
export function loadShortSounds(): void {
  for (const sound of shortSounds) sound.choice
}
