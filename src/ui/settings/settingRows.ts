/*
 * Turns the player's current settings into rows for the settings screen, grouped by section. A row
 * holds the value it was made with, so the rows must be made again after a change to show it.
 * Changes leave through the store's setters or the functions in the choices. A row that doesn't
 * suit the device or the other settings stays in the list, marked as hidden.
 */
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GraphicsQuality } from '@/core/device/graphicsQuality'
import { isSteamBuild } from '@/core/device/platform'
import { desktopShell } from '@/host/desktopShell'
import { currentLocale, LANGUAGE_OPTIONS, setLocale } from '@/i18n/i18n'
import type { VolumeKey } from '@/state/audio/volumes'
import { type GraphicsSettings, windowBloomEnabledForCity } from '@/state/graphicsSettings'
import { isOrientationLockAvailable, ORIENTATION_LOCKS, type OrientationLock } from '@/state/orientationLock'
import type { GameStore } from '@/state/store'
import { choice, type SettingRow, slider, toggle } from './controls'
import { choiceOfQuality, type Quality, qualities, qualityOf } from './graphicsChoices'

/** The player's settings, and the functions that change and store them. */
export interface Choices {
  store: GameStore
  graphics: GraphicsSettings
  /**
   * In percent, as the audio sliders show them.
   */
  volumes: Record<VolumeKey, number>
  orientation: OrientationLock
  /** Whether the player is using a gamepad. */
  hasController: boolean
  /** Whether the graphics section shows the rows that few players change. */
  showsAdvanced: boolean
  toggleGraphicsAdvanced(): void
  /**
   * Rows pass only the fields that they change, not the whole settings.
   */
  changeGraphics(change: Partial<GraphicsSettings>): void
  changeVolume(key: VolumeKey, percent: number): void
  lockOrientation(lock: OrientationLock): void
  remapKeys(): void
}

/**
 * The type of section names comes from this list, so a name added here won't compile until
 * `sectionRows` has a function for it.
 */
export const SECTIONS = ['graphics', 'interface', 'controls', 'audio', 'advanced'] as const
export type SectionName = (typeof SECTIONS)[number]

/**
 * Labels with keys outside `mainMenuSettings`, such as those of the audio sliders, are written out
 * in full instead.
 */
const text = (name: string) => `mainMenuSettings.${name}`
/**
 * Each value is also the end of its text key: 'low' gets 'mainMenuSettings.low'. The type
 * parameter keeps the exact strings, so the callback of a choice receives 'off' or 'low' rather
 * than any string.
 */
const named = <T extends string>(...values: T[]) => values.map((value) => ({ value, text: text(value) }))

/**
 * 'minimal' must stay first, because other devices than phones get the list without its first
 * entry.
 */
const PIXEL_RATIOS: { value: GraphicsQuality; label: string }[] = [
  { value: 'minimal', label: '0.75' }, // only on phones
  { value: 'low', label: '1' },
  { value: 'medium', label: '1.5' },
  { value: 'high', label: '2' },
]
const FIVE_PERCENT = { step: 5 }
/**
 * Dragging moves by 1, a press of left or right by 5. The result is clamped: a press at 98 gives
 * 100, and a press back gives 95.
 */
const VOLUME = { min: 0, max: 100, step: 1, press: 5 }

export const AUDIO_SLIDERS = [
  { key: 'master', labelKey: 'settings.volumeControl' },
  { key: 'inGameSong', labelKey: 'settings.music' },
  { key: 'soundEffects', labelKey: 'settings.soundEffects' },
  { key: 'voice', labelKey: 'settings.coo' },
] as const satisfies readonly { key: VolumeKey; labelKey: string }[]

/** Makes the rows above all sections. */
export function firstRows({ store }: Choices): SettingRow[] {
  const shell = desktopShell()
  return [
    choice('language', text('language'), LANGUAGE_OPTIONS, currentLocale(), (code) => void setLocale(code), {
      isList: true,
    }),
    toggle(
      'fullscreen',
      text('fullScreen'),
      store.isFullScreen,
      (on) => {
        // The shell can only flip the window, not set a state. Pressing "on" while it is on also
        // arrives here, and without this check the window would leave full screen while the store
        // still said that it was on.
        if (on === store.isFullScreen) return
        store.setFullScreen(on)
        shell?.toggleFullScreen?.()
      },
      { isHidden: !shell },
    ),
  ]
}

/** Functions that make the rows of each section, in the order of the screen. A new setting is a new row here. */
export const sectionRows: Record<SectionName, (choices: Choices) => SettingRow[]> = {
  graphics({ store, graphics, changeGraphics, showsAdvanced, toggleGraphicsAdvanced }) {
    const onPhone = isMobile()
    const { ssaoEnabled, aoQuality } = graphics
    const flag = (
      name: string,
      label: string,
      field: {
        /**
         * Maps each boolean setting to its own name and all others to `never`, so that a misspelt
         * name or a setting of another type won't compile. `-?` drops the optional marks, which
         * would add undefined to the names.
         */
        [F in keyof GraphicsSettings]-?: GraphicsSettings[F] extends boolean ? F : never
      }[keyof GraphicsSettings],
      isHidden = false,
    ) => toggle(name, text(label), graphics[field] as boolean, (on) => changeGraphics({ [field]: on }), { isHidden })
    // This may be 'custom', which is not among the options. No button is then the current one, and
    // a press on the row picks the first option, since (-1 + 1) % 3 = 0.
    const quality = qualityOf(graphics)
    const qualityOptions = [...named<Quality>(...qualities())]
    // Window bloom is worked out for the current city from the stored settings and this value. A
    // change writes both the general field and the entry of this city, and copies the entries of
    // the other cities, which would otherwise be lost.
    const cityBloom = cityManager.getPostProcessingConfig().windowBloomEnabled
    // Two rows change more than one field. A pixel ratio also ends the phone's adapting, because
    // `changed` overlooks `graphicsQuality` while the adapted level is above 0 and would let the
    // phone go on. Ambient occlusion joins a switch and a level: 'off' clears only `ssaoEnabled`,
    // so the last `aoQuality` stays stored.
    return [
      choice(
        'quality-preset',
        text('quality'),
        qualityOptions,
        quality,
        (wish) => changeGraphics(choiceOfQuality(wish)),
        {
          isList: true,
        },
      ),
      choice(
        'graphics-quality',
        text('graphicsQuality'),
        onPhone ? PIXEL_RATIOS : PIXEL_RATIOS.slice(1),
        graphics.graphicsQuality,
        (graphicsQuality) =>
          changeGraphics({ graphicsQuality, autoAdaptGraphicsEnabled: false, autoAdaptGraphicsLevel: 0 }),
      ),
      choice(
        'ambient-occlusion',
        text('ambientOcclusion'),
        named('off', 'low', 'medium', 'high'),
        ssaoEnabled ? aoQuality : 'off',
        (level) => changeGraphics(level === 'off' ? { ssaoEnabled: false } : { ssaoEnabled: true, aoQuality: level }),
      ),
      flag('dof', 'depthOfField', 'dofEnabled'),
      flag('screen-distortion', 'screenDistortion', 'screenDistortionEnabled'),
      flag('street-labels', 'streetLabels', 'streetLabelsEnabled'),
      toggle(
        'window-bloom',
        text('windowBloom'),
        windowBloomEnabledForCity(graphics, store.currentCity, cityBloom),
        (on) =>
          changeGraphics({
            windowBloomEnabled: on,
            windowBloomCityOverrides: { ...graphics.windowBloomCityOverrides, [store.currentCity]: on },
          }),
        { isHidden: onPhone },
      ),
      {
        name: 'graphics-advanced-header',
        text: text('advanced'),
        control: { kind: 'fold', isOpen: showsAdvanced },
        act: toggleGraphicsAdvanced,
      },
      flag('nebula', 'nebula', 'nebulaEnabled', !showsAdvanced),
      flag('ground-shadows', 'groundShadows', 'groundShadowsEnabled', !showsAdvanced),
      flag('pedestrians', 'pedestrians', 'pedestriansEnabled', true), // no city has any: stored values stay
      flag('chimney-smoke', 'chimneySmoke', 'chimneySmokeEnabled', !showsAdvanced),
    ]
  },

  // These rows draw on two places: some values belong to the store, others to the graphics
  // settings, and each must be changed where it is read. The store's setters are handed over as
  // bare functions, so they have to work without being called on the store.
  interface({ store, graphics, orientation, changeGraphics, lockOrientation }) {
    const shell = desktopShell()
    // A text scale of 0 or none counts as 1, so that the smallest size is shown as chosen.
    return [
      choice(
        'text-size',
        text('textSize'),
        [
          { value: 1, text: text('textSizeSmall') },
          { value: 1.5, text: text('textSizeMedium') },
          { value: 2, text: text('textSizeLarge') },
        ],
        store.pigeonTextScale || 1,
        store.setPigeonTextScale,
      ),
      toggle('hide-non-clue-text', text('hideNonClueText'), store.hideNonClueText, store.setHideNonClueText),
      toggle('hide-ui-inactive', text('hideUIWhenInactive'), graphics.hideUIWhenInactive, (hideUIWhenInactive) =>
        changeGraphics({ hideUIWhenInactive }),
      ),
      toggle('reduce-motion', text('reduceMotion'), store.reducedMotion, store.setReducedMotion),
      toggle('comfort-vignette', text('comfortVignette'), store.comfortVignette, store.setComfortVignette, {
        isHidden: !store.reducedMotion,
        isSub: true,
      }),
      toggle(
        'always-on-top',
        text('alwaysOnTop'),
        graphics.alwaysOnTopEnabled,
        (alwaysOnTopEnabled) => {
          // Applies the wish to the open window, while the stored value serves the next start,
          // when `initializeApp` reads it. The shell takes the wanted state here, so no comparison
          // with the old one is needed, unlike for full screen.
          shell?.setAlwaysOnTop?.(alwaysOnTopEnabled)
          changeGraphics({ alwaysOnTopEnabled })
        },
        { isHidden: !shell },
      ),
      choice(
        'orientation-lock',
        text('orientationLock'),
        ORIENTATION_LOCKS.map((value) => ({ value, text: text(value === 'any' ? 'off' : value) })),
        orientation,
        lockOrientation,
        { isHidden: !isOrientationLockAvailable() },
      ),
    ]
  },

  // `hasController` decides between rows: the right stick needs a gamepad, while the mouse rows
  // and the key bindings appear only without one. Phones show none of these. The choice of gamepad
  // input depends on the build alone, so it is there before a gamepad is used.
  controls({ store, hasController, remapKeys }) {
    const onPhone = isMobile()
    // The first three rows are percentages with limits of their own. At a limit a press does
    // nothing: 150 + 5 is clamped to 150, which equals the old value, so the setter isn't called.
    return [
      slider(
        'turn-sensitivity',
        text('turnSensitivity'),
        { min: 50, max: 150, ...FIVE_PERCENT },
        store.turnSensitivity,
        store.setTurnSensitivity,
      ),
      slider(
        'look-sensitivity',
        text('lookSensitivity'),
        { min: 50, max: 150, ...FIVE_PERCENT },
        store.lookSensitivity,
        store.setLookSensitivity,
      ),
      slider(
        'camera-distance',
        text('cameraDistance'),
        { min: 70, max: 170, ...FIVE_PERCENT },
        store.cameraDistance,
        store.setCameraDistance,
      ),
      toggle('flight-mouselook', text('flightMouseLook'), store.flightMouseLook, store.setFlightMouseLook),
      toggle('invert-y-axis', text('invertYAxis'), store.invertYAxis, store.setInvertYAxis, { isHidden: onPhone }),
      toggle('invert-look-y', text('invertLookY'), store.invertLookY, store.setInvertLookY),
      choice(
        'right-stick',
        text('rightStickFunction'),
        [
          { value: false, text: text('rightStickLook') },
          { value: true, text: text('rightStickAltitude') },
        ],
        store.rightStickAltitude,
        store.setRightStickAltitude,
        { isHidden: onPhone || !hasController },
      ),
      toggle('mouse-altitude', text('mouseAltitude'), store.mouseAltitude, store.setMouseAltitude, {
        isHidden: onPhone || hasController,
      }),
      toggle('mouse-turn', text('mouseTurn'), store.mouseTurn, store.setMouseTurn, {
        isHidden: onPhone || hasController,
      }),
      toggle('speak-to-coo', text('speakToCoo'), store.speakToCoo, store.setSpeakToCoo, { isHidden: onPhone }),
      choice(
        'gamepad-input',
        text('gamepadInputMode'),
        [
          { value: 'steam', text: text('steamInput') },
          { value: 'standard', text: text('standardInput') },
        ],
        store.gamepadInputMode,
        store.setGamepadInputMode,
        { isHidden: !isSteamBuild() },
      ),
      toggle('auto-pause', text('autoPause'), store.autoPauseOnFocusLoss, store.setAutoPauseOnFocusLoss, {
        isHidden: onPhone,
      }),
      {
        name: 'remap-keys',
        text: 'keyBinds.remap',
        control: { kind: 'dialog' },
        isHidden: onPhone || hasController,
        act: remapKeys,
      },
    ]
  },

  // Rows follow the order of `AUDIO_SLIDERS`, and their names derive from the keys, such as
  // 'master-vol'.
  audio: ({ volumes, changeVolume }) =>
    AUDIO_SLIDERS.map(({ key, labelKey }) =>
      slider(`${key}-vol`, labelKey, VOLUME, volumes[key], (percent) => changeVolume(key, percent)),
    ),

  // `press` stands after the spread and so replaces the 5 of `VOLUME`: a press at 50 gives 51, not
  // 55.
  advanced: ({ graphics, changeGraphics }) => [
    slider('clue-drop', text('clueDropRate'), { ...VOLUME, press: 1 }, graphics.clueDropPercent, (clueDropPercent) =>
      changeGraphics({ clueDropPercent }),
    ),
  ],
}
