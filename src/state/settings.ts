import { buildType } from '@/core/build'
import { clamp } from '@/core/maths'
import { readStored, storeValue } from '@/core/storage'

/** A setting that is kept in local storage, under its own key. */
interface Setting<T> {
  readonly key: string
  readonly initial: T
  /** Brings a value that the player has chosen into the allowed range. */
  accept(value: T): T
  /** Parses the stored text. Undefined if it can't be used: the setting then stays as it is. Throws on broken JSON. */
  read(text: string): T | undefined
  write(value: T): string
  /** Stored texts of older versions, and their replacements. */
  readonly renamed?: Readonly<Record<string, string>>
}

const isThere = (stored: unknown): boolean => stored !== null

const json = <T>(key: string, initial: T, isUsable = isThere): Setting<T> => ({
  key,
  initial,
  accept: (value) => value,
  read: (text) => {
    const stored = JSON.parse(text)
    return isUsable(stored) ? stored : undefined
  },
  write: (value) => JSON.stringify(value),
})

const percent = (key: string, min: number, max: number): Setting<number> => ({
  key,
  initial: 100,
  accept: (value) => clamp(Math.round(value), min, max),
  read: (text) => {
    const stored = Number.parseInt(text, 10)
    return Number.isNaN(stored) ? undefined : clamp(stored, min, max)
  },
  write: String,
})

/** A setting with a few options, the first of which is the default. */
const choice = <T extends string>(
  key: string,
  options: readonly [T, ...T[]],
  renamed?: Record<string, T>,
): Setting<T> => ({
  key,
  initial: options[0],
  accept: (value) => value,
  read: (text) => options.find((option) => option === text),
  write: String,
  renamed,
})

/** By action: codes of the keys that replace its default keys. */
export type OwnKeyBindings = Record<string, string[]>

const isKeyBindings = (value: unknown): boolean => typeof value === 'object' && value !== null && !Array.isArray(value)

// Settings of the settings screen, which `resetSettings` resets

const controls = {
  controlMode: choice('dunmerrow_control_mode', ['keyboard'], { mouse: 'keyboard' }),
  cameraDistance: percent('dunmerrow_camera_distance', 70, 170),
  flightMouseLook: json('dunmerrow_flight_mouse_look', true),
  gamepadInputMode: choice('dunmerrow_gamepad_input_mode', ['steam', 'standard']),
  autoPauseOnFocusLoss: json('dunmerrow_auto_pause_focus_loss', true),
  invertYAxis: json('dunmerrow_invert_y_axis', false),
  invertLookY: json('dunmerrow_invert_look_y', false),
  mouseAltitude: json('dunmerrow_mouse_altitude', false),
  mouseTurn: json('dunmerrow_mouse_turn', false),
  rightStickAltitude: json('dunmerrow_right_stick_altitude', false),
  keyBindings: json<OwnKeyBindings>('dunmerrow_key_bindings', {}, isKeyBindings),
  speakToCoo: json('dunmerrow_speak_to_coo', false),
  turnSensitivity: percent('dunmerrow_turn_sensitivity', 50, 150),
  lookSensitivity: percent('dunmerrow_look_sensitivity', 50, 150),
}

const comfort = {
  reducedMotion: json('dunmerrow_reduced_motion', false),
  comfortVignette: json('dunmerrow_comfort_vignette', false),
  hideNonClueText: json('dunmerrow_hide_non_clue_text', false),
  pigeonTextScale: json('dunmerrow_text_scale', 1.5), // factor: 1, 1.5 or 2
}

// Settings that are chosen elsewhere

const compass = { compassLockNorth: json('dunmerrow_compass_lock_north', false) }
const fullScreen = { isFullScreen: json('dunmerrow_fullscreen', true) }
const clues = { cluesEnabled: json('dunmerrow_clues_enabled', true) }
const clueDensity = { clueDensity: json('dunmerrow_clue_density', 1) } // share of clues, 0.5 or 1

const settings = { ...controls, ...comfort, ...compass, ...fullScreen, ...clues, ...clueDensity }

type Table = typeof settings
type Member = keyof Table
export type SettingsState = { -readonly [M in Member]: Table[M]['initial'] }

type SetterName<M extends string> = M extends `is${infer Name}` ? `set${Name}` : `set${Capitalize<M>}`
type Setters = { [M in Member as SetterName<M>]: (value: SettingsState[M]) => void }

const setterName = (member: string) => `set${member.replace(/^is/, '').replace(/^./, (first) => first.toUpperCase())}`

const settingsOf = (group: Partial<Table>) => Object.entries(group) as [Member, Setting<unknown>][]

export const initialSettings = () =>
  Object.fromEntries(settingsOf(settings).map(([member, { initial }]) => [member, initial])) as SettingsState

export function settingsActions(state: SettingsState) {
  const assign = (member: Member, value: unknown) => Object.assign(state, { [member]: value })

  const load = (group: Partial<Table>) => () => {
    for (const [member, setting] of settingsOf(group)) {
      const stored = readStored(setting.key)
      if (stored === null) continue
      const text = setting.renamed?.[stored] ?? stored
      if (text !== stored) storeValue(setting.key, text)
      try {
        const value = setting.read(text)
        if (value !== undefined) assign(member, value)
      } catch (error) {
        console.warn(`Failed to parse stored setting "${setting.key}":`, error)
      }
    }
  }

  const set = (member: Member, value: unknown) => {
    const setting = settings[member] as Setting<unknown>
    const accepted = setting.accept(value)
    assign(member, accepted)
    storeValue(setting.key, setting.write(accepted))
  }

  const setters = settingsOf(settings).map(([member]) => [setterName(member), (value: unknown) => set(member, value)])

  const loadControls = load(controls)

  function resetKeyBindings(): void {
    state.keyBindings = {}
    storeValue(settings.keyBindings.key, null)
  }

  return {
    ...(Object.fromEntries(setters) as Setters),

    loadControlSettings() {
      loadControls()
      if (buildType === 'mobile') state.speakToCoo = false // not available on phones; the stored choice is kept
    },
    loadReducedMotion: load({ ...comfort, ...compass }),
    loadFullScreenSetting: load(fullScreen),
    loadCluesEnabled: load(clues),
    loadClueDensity: load(clueDensity),

    resetKeyBindings,

    resetSettings() {
      for (const [member, { initial }] of settingsOf({ ...controls, ...comfort })) set(member, initial)
      resetKeyBindings()
    },

    /** Switches all clues on, for a game with others. The player's own choice stays stored. */
    forceFullCluesForMultiplayer() {
      state.cluesEnabled = true
      state.clueDensity = 1
    },

    /** Applies the clue settings of a saved game. The player's own choice stays stored. */
    applyClueModeFromSave(saved?: { cluesEnabled?: boolean; clueDensity?: number } | null) {
      if (saved?.cluesEnabled === undefined) return
      state.cluesEnabled = saved.cluesEnabled
      state.clueDensity = saved.clueDensity ?? 1
    },
  }
}
