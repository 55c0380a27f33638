import {
  type ComputedRef,
  computed,
  onMounted,
  onScopeDispose,
  type Ref,
  ref,
  shallowReactive,
  useId,
  watch,
} from 'vue'
import { firstConnectedPad, GAMEPAD_BUTTONS } from '../gamepad/gamepadNames'
import { isPressable } from '../keyboard/focusedControl'
import { isTouched } from './touches'
import { useMenuGamepad } from './useMenuGamepad'
import { useMenuKeyboard } from './useMenuKeyboard'

/** Direction of a move: -1 up or left, to the previous row; 1 down or right, to the next. */
export type Step = -1 | 1

/** A row of a menu. Screens add to the record what they need to draw the row. */
export interface MenuRow {
  readonly name: string
  readonly isHidden?: boolean
  readonly isDisabled?: boolean
  /** Whether the row stands out, and is pressed while no row has the focus. */
  readonly isMain?: boolean
  act?(): void
  /** Handles left and right, as a slider does. */
  turn?(step: Step): void
}

export interface MenuOptions<Row> {
  /** The rows, which may change while the menu is open. */
  rows?: () => readonly Row[]
  /** Whether the menu is open. By default it is open as long as the component is mounted. */
  isShown?: () => boolean
  /** Whether the first row has the focus when the menu opens. */
  startsFocused?: boolean
  /** Called for B and Escape. */
  goBack?: () => void
  /** Called for left and right, unless the focused row has its own `turn`. 'move': they work like up and down. */
  turn?: 'move' | ((step: Step) => void)
  /** Whether a held direction repeats, as in long lists and sliders. */
  repeats?: boolean
  /** Keys with a meaning of their own on this screen, by their `code` or by the character that they print. */
  keys?: Readonly<Record<string, () => void>>
  /** Buttons of GAMEPAD_BUTTONS with a meaning of their own on this screen. */
  buttons?: Readonly<Record<number, () => void>>
  /** Called for every axis of the sticks in every frame. With it, the left stick does not move through the rows. */
  onAxis?: (axis: number, value: number) => void
}

export interface Menu<Row> {
  /** The rows that are not hidden. */
  readonly rows: ComputedRef<readonly Row[]>
  /** The name of the row that has the focus. Setting it moves the browser's focus, too. */
  readonly focused: Ref<string | null>
  /** Attributes and listeners that make an element the row of this name. */
  bind(name: string): Record<string, unknown>
  /** Moves the focus to the next or previous row, and from one end to the other. Returns whether there is a row. */
  move(step: Step): boolean
  /** Presses the row that has the focus, if any. For gamepads on screens where A must not press the main row. */
  pressFocused(): void
}

const { A, B, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } = GAMEPAD_BUTTONS

type Command = 'up' | 'down' | 'left' | 'right' | 'press' | 'back'

const KEYS: Readonly<Record<string, Command | undefined>> = {
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  Enter: 'press',
  NumpadEnter: 'press',
  Space: 'press',
  Escape: 'back',
}

const BUTTONS: Readonly<Record<number, Command | undefined>> = {
  [DPAD_UP]: 'up',
  [DPAD_DOWN]: 'down',
  [DPAD_LEFT]: 'left',
  [DPAD_RIGHT]: 'right',
  [A]: 'press',
  [B]: 'back',
}

/** Ids of the open menus. The last one is in front, and the only one that gets input. */
const openMenus = shallowReactive<string[]>([])

/**
 * Moves through the rows of a screen with arrow keys, D-pad and stick, and presses them with Enter, Space and A. Mouse,
 * finger, Tab and screen reader work as on any page, and `focused` is always the row that has the browser's focus.
 *
 *     const { rows, focused, bind } = useMenu({ rows: () => [{ name: 'quit', text: 'menu.quit', act: quit }], goBack })
 *     <button v-for="{ name, text } in rows" :key="name" type="button" v-bind="bind(name)">{{ $t(text) }}</button>
 *     watch(focused, (name) => board.lift(name))
 *
 * A row may also be a box around several controls: give it `tabindex="-1"`. It has the focus while one of them has it,
 * and calls `act` when the box itself is pressed.
 *
 * Only keys and buttons that are pressed while the menu is open count. A menu that opens over another one takes its
 * input, and gives the focus back when it closes. A panel without rows can be a menu for that alone.
 */
export function useMenu<Row extends MenuRow>(options: MenuOptions<Row>): Menu<Row> {
  const { isShown = () => true, startsFocused, repeats, goBack, keys = {}, buttons = {}, onAxis } = options
  const id = useId()
  const isFront = () => openMenus.at(-1) === id
  const rows = computed(() => (options.rows?.() ?? []).filter(({ isHidden }) => !isHidden))
  const focused = ref<string | null>(null)
  /** Rows that can have the focus. One that is disabled while it has the focus keeps it until the player moves on. */
  const reachable = computed(() => rows.value.filter(({ name, isDisabled }) => !isDisabled || name === focused.value))
  /** Whether the player uses a mouse or finger. Then the focused row has no ring around it. */
  const isPointing = ref(false)
  const placeIn = (list: readonly Row[]) => list.findIndex(({ name }) => name === focused.value)

  function open(isOpen: boolean) {
    const place = openMenus.indexOf(id)
    if (place >= 0) openMenus.splice(place, 1)
    if (isOpen) openMenus.push(id)
    isPointing.value = isTouched() && !firstConnectedPad()
    focused.value = (isOpen && startsFocused && reachable.value[0]?.name) || null
  }
  watch(isShown, open, { immediate: true })
  onScopeDispose(() => {
    moveBrowserFocus(null, focused.value) // the rows may still be on the page, fading out
    open(false)
  })

  // When the focused row disappears, the focus goes to the row that takes its place.
  watch(reachable, (now, before) => {
    const place = placeIn(before)
    if (place >= 0 && placeIn(now) < 0) focused.value = now[Math.min(place, now.length - 1)]?.name ?? null
  })

  function moveBrowserFocus(name: string | null, before: string | null = null) {
    const element = document.getElementById(`${id}-${name ?? before}`)
    const isThere = element?.contains(document.activeElement)
    const belongsThere = name !== null && isFront()
    if (belongsThere && !isThere) element?.focus()
    else if (isThere && !belongsThere) (document.activeElement as HTMLElement).blur()
  }
  watch([focused, isFront], ([name], [before]) => moveBrowserFocus(name, before), { flush: 'post' })
  onMounted(() => moveBrowserFocus(focused.value))

  function move(step: Step): boolean {
    const { length } = reachable.value
    const place = placeIn(reachable.value)
    const next = place < 0 && step < 0 ? length - 1 : (place + step + length) % length
    if (length) focused.value = reachable.value[next].name
    isPointing.value = false
    return length > 0
  }

  function turn(step: Step): boolean {
    const row = reachable.value[placeIn(reachable.value)]
    if (row?.turn) row.turn(step)
    else if (options.turn === 'move') return move(step)
    else options.turn?.(step)
    return (row?.turn ?? options.turn) !== undefined
  }

  /** Presses the row that has the focus, or else the main one. Returns whether there is such a row. */
  function press(): boolean {
    const { activeElement } = document
    const row = reachable.value.find(({ name, isMain }) => (focused.value ? name === focused.value : isMain))
    if (focused.value && isPressable(activeElement)) (activeElement as HTMLElement).click()
    else if (!row?.isDisabled) row?.act?.()
    return row !== undefined
  }

  /** What the keys and buttons do. Each function returns whether the menu had a use for its key. */
  const commands: Readonly<Record<Command, () => boolean>> = {
    up: () => move(-1),
    down: () => move(1),
    left: () => turn(-1),
    right: () => turn(1),
    press,
    back() {
      goBack?.()
      return goBack !== undefined
    },
  }

  function handle(own: (() => void) | undefined, command: Command | undefined): boolean {
    own?.()
    return own !== undefined || (command !== undefined && commands[command]())
  }
  const shared = { isShown: isFront, repeatDirections: repeats }
  useMenuKeyboard({ ...shared, onPress: (code, printed) => handle(keys[code] ?? keys[printed], KEYS[code]) })
  useMenuGamepad({
    ...shared,
    emulateStickAsDpad: !onAxis,
    onAxis,
    onPress: (button) => handle(buttons[button], BUTTONS[button]),
  })

  function bind(name: string) {
    const row = () => rows.value.find((row) => row.name === name)
    const isDisabled = row()?.isDisabled || undefined
    return {
      id: `${id}-${name}`,
      disabled: isDisabled && focused.value !== name, // browsers take the focus away from disabled buttons
      'aria-disabled': isDisabled,
      inert: openMenus.includes(id) && !isFront(), // Tab would lead to rows under another menu
      class: { 'gamepad-focused': isFront() && focused.value === name && !isPointing.value },
      onClick(event: MouseEvent) {
        if (!isPressable(event.currentTarget)) return
        event.stopPropagation() // a running game would coo at the click
        if (!row()?.isDisabled) row()?.act?.()
      },
      onPointerdown() {
        isPointing.value = true
      },
      onFocusin() {
        focused.value = name
      },
      onFocusout() {
        if (isFront() && focused.value === name) focused.value = null
      },
    }
  }

  return { rows, focused, bind, move, pressFocused: () => void (focused.value && press()) }
}
