/*
 * Builds a lil-gui panel whose controls edit the stage's `params` object in place. Controls in
 * folders for boards rewrite the signposts once a change is finished, while the others refresh the
 * stage during the change. The table `FOLDERS` decides which controls exist, but the buttons and
 * the sign angles are attached by folder name, so a folder renamed in the table loses them. The
 * sliders for the signs need the layout of the boards, which is worked out once while the panel is
 * built.
 */
import GUI, { type Controller } from 'lil-gui'
import { BoxGeometry, Mesh, MeshBasicMaterial } from 'three'
import type { MenuStage } from '@/menu/MenuStage'
import { layOutMainPost, type SignTuning } from '@/menu/signs/layout'
import type { MenuEntry } from '@/menu/signs/MenuEntry'
import { type Control, FOLDERS } from './controls'

const MARKER = 'origin of the city'

/** Creates a panel with all parameters of the title scene. */
export function setupGui(stage: MenuStage, entries: readonly MenuEntry[]): GUI {
  const { params } = stage
  const gui = new GUI({ title: 'Sign Post Settings' })
  const writeBoards = () => void stage.signposts.write(entries)
  const refresh = () => stage.refresh()

  gui
    .addFolder('Color Mode')
    .add(params, 'isColorMode')
    .name('Post-Completion Colors')
    .onChange((isOn: boolean) => {
      stage.applyColorMode(isOn)
      // lil-gui does not notice values that are written past its controls, so every control is
      // redrawn from `params` after the mode has been applied.
      for (const controller of gui.controllersRecursive()) controller.updateDisplay()
    })
  const buttons: Record<string, [label: string, press: () => void]> = {
    Cityscape: ['Debug Info', () => markCityscape(stage)],
    Streetlights: ['Recreate', () => recreateStreetlights(stage)],
  }
  for (const { name, isOpen = false, isForBoards, controls } of FOLDERS) {
    const folder = gui.addFolder(name).open(isOpen)
    for (const control of controls) {
      const controller = addControl(folder, params, control)
      // Fires when a slider is released, not at each step of a drag, so the boards are not
      // rewritten for values in between.
      if (isForBoards) controller.onFinishChange(writeBoards)
      else controller.onChange(refresh)
    }
    if (buttons[name]) {
      const [label, press] = buttons[name]
      folder.add({ press }, 'press').name(label)
    }
    if (name === 'Animation') addSignAngles(gui.addFolder('Sign Angles').close(), params, entries, writeBoards)
  }

  // The copied JSON also holds keys such as `sign0Angle`, because `addSignAngles` writes them into
  // the same object.
  const copySettings = async () => {
    await navigator.clipboard.writeText(JSON.stringify(params, null, 2))
    alert('Settings copied to clipboard!')
  }
  gui.add({ copySettings }, 'copySettings').name('Copy Settings')
  return gui
}

/** Marks the origin of the city with a red box. */
function markCityscape({ scene, params }: MenuStage): void {
  // The box is found again by its name, so a second press moves it to the current position instead
  // of adding another.
  let marker = scene.getObjectByName(MARKER)
  if (!marker) {
    marker = new Mesh(new BoxGeometry(2, 2, 2), new MeshBasicMaterial({ color: 'red' }))
    marker.name = MARKER
    scene.add(marker)
  }
  marker.position.set(params.cityscapeX, params.cityscapeY, params.cityscapeZ)
}

/**
 * Replaces the streetlights by new ones with other random brightnesses. They are only made when their number changes,
 * so it is 0 for a moment.
 */
function recreateStreetlights(stage: MenuStage): void {
  // The count is read before the loop overwrites it with 0, so that the second pass can restore
  // it.
  const { streetlightCount } = stage.params
  for (const count of [0, streetlightCount]) {
    stage.params.streetlightCount = count
    stage.refresh()
  }
}

function addControl(folder: GUI, params: MenuStage['params'], control: Control): Controller {
  // A control given as a plain string uses that string as both key and label, and has no range.
  const [key, label, ...range] = typeof control === 'string' ? [control, control] : control
  const value = params[key]
  if (typeof value === 'string' && value.startsWith('#')) return folder.addColor(params, key).name(label)
  if (typeof value !== 'number') return folder.add(params, key).name(label)
  // Without a range, the slider reaches twice the value's size to either side: 3 gives -3 to 9,
  // and -2 gives -6 to 2. For 0 the reach would be 0, so it becomes 1 and the slider runs from -1
  // to 1.
  const reach = 2 * Math.abs(value) || 1
  const [least, most, step] = range.length ? range : [value - reach, value + reach]
  return folder.add(params, key, least, most, step).name(label)
}

/** Adds three sliders for each board of the first post, which start at the board's current values. */
function addSignAngles(folder: GUI, params: SignTuning, entries: readonly MenuEntry[], write: () => void): void {
  const records = layOutMainPost(entries, params as MenuStage['params'])
  for (const [i, { text, angle = 0, scale = 1, armExtra = 0 }] of records.entries()) {
    // The keys must exist before the sliders are added, since lil-gui chooses the kind of control
    // from the property's current value.
    Object.assign(params, { [`sign${i}Angle`]: angle, [`sign${i}Scale`]: scale, [`sign${i}ArmExtra`]: armExtra })
    folder.add(params, `sign${i}Angle`, -Math.PI, Math.PI, 0.05).name(text).onFinishChange(write)
    folder.add(params, `sign${i}Scale`, 0.3, 1.5, 0.05).name(`${text} Scale`).onFinishChange(write)
    folder.add(params, `sign${i}ArmExtra`, -0.5, 0.5, 0.01).name(`${text} Arm`).onFinishChange(write)
  }
}
