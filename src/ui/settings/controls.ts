import { clamp } from '@/core/maths'
import type { MenuRow, Step } from '@/input/menu/useMenu'

/** A value to choose. `text` is the text key of its label, `label` is shown as it is. */
export interface Option {
  readonly value: unknown
  readonly text?: string
  readonly label?: string
}

export type Control =
  | { kind: 'buttons' | 'list'; value: unknown; options: readonly Option[]; pick(value: unknown): void }
  | { kind: 'slider'; value: number; min: number; max: number; step: number; pick(value: number): void }
  /** Opens a dialog. */
  | { kind: 'dialog' }
  /** Shows and hides the rows below it. */
  | { kind: 'fold'; isOpen: boolean }

/** A row of the settings. */
export interface SettingRow extends MenuRow {
  /** Text key of the label. */
  readonly text: string
  readonly control: Control
  /** Whether the row belongs to the one above it. */
  readonly isSub?: boolean
}

type Look = Pick<SettingRow, 'isHidden' | 'isSub'>

/**
 * Makes a row that changes to the next value, round and round, when it is pressed anywhere but on one of its buttons.
 */
function cycling(name: string, text: string, control: Control & { kind: 'buttons' | 'list' }, look: Look): SettingRow {
  const { options, value, pick } = control
  const place = options.findIndex((option) => option.value === value)
  return { name, text, control, ...look, act: () => pick(options[(place + 1) % options.length].value) }
}

export const choice = <T>(
  name: string,
  text: string,
  options: readonly (Option & { value: T })[],
  value: T | 'custom',
  pick: (value: T) => void,
  look: Look & { isList?: boolean } = {},
): SettingRow => {
  const { isList, ...rest } = look
  return cycling(
    name,
    text,
    { kind: isList ? 'list' : 'buttons', options, value, pick: pick as (value: unknown) => void },
    rest,
  )
}

const ON_OFF = [
  { value: true, text: 'mainMenuSettings.on' },
  { value: false, text: 'mainMenuSettings.off' },
]

export const toggle = (name: string, text: string, value: boolean, set: (on: boolean) => void, look: Look = {}) =>
  choice(name, text, ON_OFF, value, set, look)

interface Range {
  min: number
  max: number
  /** Step of the slider when it is dragged. */
  step: number
  /** Step for a press of left or right. The same as `step` if left out. */
  press?: number
}

/** Makes a row with a slider, whose values are percentages. */
export function slider(
  name: string,
  text: string,
  { min, max, step, press = step }: Range,
  value: number,
  set: (value: number) => void,
): SettingRow {
  return {
    name,
    text,
    control: { kind: 'slider', value, min, max, step, pick: set },
    turn(direction: Step) {
      const next = clamp(value + direction * press, min, max)
      if (next !== value) set(next)
    },
  }
}
