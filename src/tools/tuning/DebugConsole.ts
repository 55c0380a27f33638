/*
 * Lays a panel over a running game and binds its rows to one record that gathers settings,
 * toggles, constants, actions, hooks and the console itself. The constructor creates the settings,
 * copies them as the state to return to, adds the rows and the search, and only then shows the
 * panel. Exports, imports and resets share one document format, which is created from the live
 * settings and loaded back into them. Showing and hiding the panel also switches the game's mouse
 * handling off and on.
 */
import { Belongings } from '@/core/Belongings'
import { GameConstants } from '@/core/GameConstants'
import { ClueGenerator } from '@/game/clues/ClueGenerator'
import type { GameContext } from '@/game/context'
import { FEATHER_CLUE_CONFIG } from '@/game/feather/featherConfig'
import type { GameWorld } from '@/game/GameWorld'
import type { PerformanceToggles } from '@/game/toggles'
import { addRows, createPanel, refresh } from '../panel'
import { createActions } from './actions'
import { consoleFolders } from './folders'
import { liveInfo } from './liveInfo'
import { copyOf, follow, live } from './records'
import { addSearch } from './search'
import { createSettings, type Settings } from './settings'
import { createDocument, defaultTuningPreset, loadDocument, type TuningDocument } from './tuningDocument'

const HELP = `Debug Console Keyboard Shortcuts:

\` (backtick) - Toggle debug console visibility
F1 - Show this help

Tips:
• Adjust settings in real-time and see changes immediately
• Use presets for quick camera angle changes
• Export settings when you find a look you like
• Import settings to restore configurations`

/**
 * Paths of settings that nothing in the game reads. Unused settings of the city's materials are found in its shaders.
 */
const UNREAD = [
  'camera.prediction.smoothing',
  'playerGlide.turnThreshold',
  'cooRings.coneHemisphereRadius',
  'cooRings.emissiveIntensity',
  'cooRings.maxOpacityBase',
  'cooRings.maxOpacityPower',
  'cooRings.rotationSpeed',
]

/**
 * A panel over a running game with all settings that can be tuned. Its controls are bound to the game itself: opening
 * it changes nothing, and every change is visible at once.
 */
export class DebugConsole {
  isVisible = true
  readonly gui = createPanel('Debug Console', 320, 'right', 10_000)
  readonly settings: Settings
  /** The settings as they were when the console was opened. */
  readonly originalSettings: Settings
  readonly performanceToggles: PerformanceToggles
  readonly #disposables = new Belongings()

  constructor(
    readonly game: GameContext,
    readonly world: GameWorld,
    hooks: object,
  ) {
    const { toggles, view } = game
    const { settings, unread } = createSettings(world)
    this.settings = settings
    // Has to be copied before the controls can change anything, because `resetToOriginal` loads
    // this copy later.
    this.originalSettings = copyOf(settings)
    this.performanceToggles = follow(
      () => toggles.on,
      () => toggles.set({}), // applies the changed toggles
    )
    // The folders find their targets by these keys: `console` leads to the methods of this class
    // and `actions` to the functions of `createActions`. Renaming a key or a method therefore
    // means changing the folders too. The settings are spread first, so a later key of the same
    // name would replace one of theirs.
    const record = {
      ...settings,
      performanceToggles: this.performanceToggles,
      speedSettings: speedSettings(world),
      screen: view,
      constants: GameConstants,
      clues: ClueGenerator,
      feather: FEATHER_CLUE_CONFIG,
      actions: createActions(world, settings),
      infoDisplay: liveInfo(world, this.#disposables),
      hooks,
      console: this,
    }
    addRows(this.gui, { rows: consoleFolders }, record, new Set([...UNREAD, ...unread]))
    addSearch(this.gui)
    // The signal ties the listener to the console's belongings, so `dispose` has no need to remove
    // it by hand.
    document.addEventListener('keydown', (event) => this.#onKey(event), { signal: this.#disposables.signal })
    this.show()
  }

  toggle(): void {
    this.isVisible ? this.hide() : this.show()
  }

  /** Shows the panel. While it is open, the game neither locks the mouse pointer nor follows it. */
  show(): void {
    this.isVisible = true
    refresh(this.gui)
    this.gui.show()
    // A locked pointer has no visible cursor, so it is released before the panel can be used.
    this.game.pointer.release()
    // An own property on the canvas hides the browser's method of that name. Code that asks for
    // the lock still runs, but nothing happens.
    Object.assign(this.world.renderer.domElement, { requestPointerLock: () => {} })
    this.world.inputHandler.handleMouseMove = () => {}
  }

  hide(): void {
    this.isVisible = false
    this.gui.hide()
    // Deleting the own properties uncovers the inherited methods again. This relies on
    // `handleMouseMove` being a method of the handler's class: if it were assigned per instance,
    // it would have to be saved in `show` and put back here.
    Reflect.deleteProperty(this.world.renderer.domElement, 'requestPointerLock')
    Reflect.deleteProperty(this.world.inputHandler, 'handleMouseMove')
  }

  dispose(): void {
    this.#disposables.dispose()
    this.gui.destroy()
  }

  async exportSettings(): Promise<void> {
    const text = this.#write()
    try {
      await navigator.clipboard.writeText(text)
      alert('Settings copied to clipboard!\n\nPaste into a text file or use "Paste Settings" to restore.')
    } catch (error) {
      // The text is logged along with the error, so the settings can still be copied by hand.
      console.error('Failed to copy:', error, text)
      alert('Could not copy to clipboard. Check console for settings data.')
    }
  }

  exportSettingsToFile(): void {
    const address = URL.createObjectURL(new Blob([this.#write()], { type: 'application/json' }))
    const link = document.createElement('a')
    link.href = address
    link.download = `dunmerrow-debug-settings-${Date.now()}.json`
    link.click()
    URL.revokeObjectURL(address)
  }

  async importSettings(): Promise<void> {
    try {
      // Applying happens inside the `try` too, so a value of the wrong type ends in the same
      // message as invalid JSON or a refused clipboard.
      this.applyImportedSettings(JSON.parse(await navigator.clipboard.readText()))
    } catch (error) {
      console.error('Failed to import from clipboard:', error)
      alert('Failed to import settings. Make sure you have valid JSON in your clipboard.')
    }
  }

  importSettingsFromFile(): void {
    const chooser = document.createElement('input')
    chooser.type = 'file'
    chooser.accept = '.json'
    chooser.addEventListener('change', async () => {
      const text = await chooser.files?.[0]?.text()
      // Without a chosen file nothing happens. An empty file gives an empty string, which passes
      // this check, fails in `JSON.parse` and is reported below.
      if (text === undefined) return
      try {
        this.applyImportedSettings(JSON.parse(text))
      } catch (error) {
        console.error('Failed to parse settings file:', error)
        alert("Failed to parse settings file. Make sure it's valid JSON.")
      }
    })
    chooser.click()
  }

  /** Applies a document of settings. Throws when a value has the wrong type, before anything has changed. */
  applyImportedSettings(document: Partial<TuningDocument>): void {
    // A document that has only toggles is refused as well, before anything is loaded.
    if (!document.settings) {
      alert('Invalid settings data format')
      return
    }
    loadDocument(document, this.settings, this.performanceToggles)
    refresh(this.gui)
    alert('Settings imported successfully!')
  }

  resetToOriginal(): void {
    this.applyImportedSettings({ settings: this.originalSettings })
  }

  resetToDefaults(): void {
    this.applyImportedSettings(defaultTuningPreset)
  }

  #write(): string {
    return JSON.stringify(createDocument(this.settings, this.performanceToggles), null, 2)
  }

  #onKey(event: KeyboardEvent): void {
    // Both characters are accepted because on a US keyboard they share a key, with and without
    // Shift.
    if (event.key === '`' || event.key === '~') this.toggle()
    if (event.key !== 'F1') return
    event.preventDefault()
    alert(HELP)
  }
}

/** The bird's least and greatest speed as a multiple of the constants. */
function speedSettings({ playerManager: bird }: GameWorld) {
  const { MAX_SPEED, MIN_SPEED } = GameConstants.PLAYER
  // Reading averages the two ratios and writing sets both speeds. With the greatest speed at 1.2
  // times its constant and the least at 1.0, the slider shows 1.1, and choosing 1.1 brings both to
  // 1.1.
  return live({
    multiplier: [
      () => (bird.maxPlayerSpeed / MAX_SPEED + bird.minPlayerSpeed / MIN_SPEED) / 2,
      (multiplier: number) => {
        bird.maxPlayerSpeed = MAX_SPEED * multiplier
        bird.minPlayerSpeed = MIN_SPEED * multiplier
      },
    ],
  })
}
