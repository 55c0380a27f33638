import type GUI from 'lil-gui'
import { addRows, createPanel, refresh } from '../../panel'
import type { CapsuleStage } from '../CapsuleStage'
import { availableFontFamilyOptions } from '../elements/signs/availableFontFamilyOptions'
import type { CapsuleParams } from '../params/capsuleParams'
import { createActions } from './createActions'
import { studioRows } from './folders'

/**
 * Parameters for both signs, with the end of the names of each sign's own. A value chosen for both is copied to each.
 */
const PER_SIGN_SUFFIXES: Readonly<Record<string, string>> = {
  fontSize: 'FontSize',
  fontWeight: 'FontWeight',
  fontStyle: 'FontStyle',
  fontFamily: 'FontFamily',
  textPadding: 'TextPadding',
  signTextOffsetY: 'TextOffsetY',
}

/** Opens the panel with all parameters of a poster. It also shows changes that were made elsewhere. */
export function openPanel(stage: CapsuleStage): GUI {
  const { readers, pathTracing } = stage
  const gui = createPanel('Capsule Editor', 300, 'right', 1)
  const params = readers.add(() => refresh(gui))

  async function switchPathTracing(): Promise<void> {
    if (!params.pathtracingEnabled) return pathTracing.disablePathtracing()
    await pathTracing.enablePathtracing()
    refresh(gui)
  }

  function follow(path: string): void {
    const name = path.split('.')[1] as keyof CapsuleParams
    const own = PER_SIGN_SUFFIXES[name]
    if (own) Object.assign(params, { [`sign1${own}`]: params[name], [`sign2${own}`]: params[name] })
    if (name === 'pathtracingEnabled') void switchPathTracing()
    readers.notify(name)
  }

  addRows(
    gui,
    { at: 'params', rows: studioRows(Object.fromEntries(availableFontFamilyOptions(params))) },
    { params, pathTracing, actions: createActions(stage) },
    new Set(['pathTracing.pathtracingSamples']),
    follow,
  )
  for (const folder of gui.foldersRecursive()) folder.open()
  return gui
}
