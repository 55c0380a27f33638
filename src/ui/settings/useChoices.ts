import { reactive, ref, shallowRef } from 'vue'
import { GameConstants } from '@/core/GameConstants'
import { desktopShell } from '@/host/desktopShell'
import { getVolumeSetting, setVolumeSetting, VOLUME_DEFAULTS } from '@/state/audio/AudioManager'
import { defaultGraphicsSettings, loadGraphicsSettings, saveGraphicsSettings } from '@/state/graphicsSettings'
import { lockScreenOrientation, readOrientationLock, writeOrientationLock } from '@/state/orientationLock'
import { useGameStore } from '@/state/store'
import { changed } from './graphicsChoices'
import { AUDIO_SLIDERS, type Choices } from './settingRows'

const BUILT_IN_CLUES = GameConstants.PIGEON.CLUE_PROBABILITY

/**
 * All that the settings show. Each change is stored and takes effect at once. `onGraphics` is called after changes that
 * a running game has to apply.
 */
export function useChoices({ remapKeys, onGraphics }: { remapKeys(): void; onGraphics(): void }) {
  const store = useGameStore()
  const graphics = shallowRef(loadGraphicsSettings())
  const volumes = reactive({ ...VOLUME_DEFAULTS })
  const orientation = ref(readOrientationLock())
  const hasController = ref(false)
  const showsAdvanced = ref(false)

  function save(settings: typeof graphics.value) {
    GameConstants.PIGEON.CLUE_PROBABILITY = settings.clueDropPercent / 100
    saveGraphicsSettings(settings)
    graphics.value = settings
    onGraphics()
  }

  const choices: Choices = {
    store,
    get graphics() {
      return graphics.value
    },
    get orientation() {
      return orientation.value
    },
    get hasController() {
      return hasController.value
    },
    get showsAdvanced() {
      return showsAdvanced.value
    },
    toggleGraphicsAdvanced() {
      showsAdvanced.value = !showsAdvanced.value
    },
    volumes,
    changeGraphics: (change) => save(changed(loadGraphicsSettings(), change)),
    changeVolume(key, percent) {
      setVolumeSetting(key, percent)
      volumes[key] = percent
    },
    lockOrientation(lock) {
      writeOrientationLock(lock)
      lockScreenOrientation(lock)
      orientation.value = lock
    },
    remapKeys,
  }

  /** Reads the settings again, since a game may have changed some. */
  function reload() {
    graphics.value = loadGraphicsSettings()
    orientation.value = readOrientationLock()
    for (const { key } of AUDIO_SLIDERS) volumes[key] = getVolumeSetting(key)
  }

  /** Resets all settings, except the language, full screen, and the window bloom of other cities. */
  function reset() {
    GameConstants.PIGEON.CLUE_PROBABILITY = BUILT_IN_CLUES // `defaultGraphicsSettings` reads this value
    const { [store.currentCity]: _, ...windowBloomCityOverrides } = loadGraphicsSettings().windowBloomCityOverrides
    store.resetSettings()
    for (const { key } of AUDIO_SLIDERS) choices.changeVolume(key, VOLUME_DEFAULTS[key])
    desktopShell()?.setAlwaysOnTop?.(false)
    save({ ...defaultGraphicsSettings(), windowBloomCityOverrides })
    choices.lockOrientation('any')
  }

  return { choices, hasController, reload, reset }
}
