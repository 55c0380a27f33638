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
import { GAMEPAD_BUTTONS } from '../gamepad/gamepadNames'
import { isPressable } from '../keyboard/focusedControl'
import { useMenuGamepad } from './useMenuGamepad'
import { useMenuKeyboard } from './useMenuKeyboard'

/** To the row before, or to the next. */
export type Step = -1 | 1

/** One thing to choose. What else a screen needs to draw it stands in the same record. */
export interface MenuRow {
  readonly name: string
  readonly isHidden?: boolean
  readonly isDisabled?: boolean
  /** It stands out, and is pressed while no row has the focus. */
  readonly isMain?: boolean
  act?(): void
  /** Left and right: a slider's. */
  turn?(step: Step): void
}

export interface MenuOptions<Row> {
  /** Read anew when anything in it changes: rows come and go while the menu is open. */
  rows?: () => readonly Row[]
  /** Left out: as long as the component is mounted. */
  isShown?: () => boolean
  /** The first row has the focus when the menu opens. */
  startsFocused?: boolean
  /** B and Escape. */
  goBack?: () => void
  /** Left and right, unless the row has a use for them. 'move': they do what up and down do. */
  turn?: 'move' | ((step: Step) => void)
  /** A direction that is held goes on and on: for long lists and sliders. */
  repeats?: boolean
  /** Keys, by their place or by what they print, and buttons of GAMEPAD_BUTTONS that mean something else on this screen. */
  keys?: Readonly<Record<string, () => void>>
  buttons?: Readonly<Record<number, () => void>>
  /** The sticks, every frame: the left one then moves through no rows. */
  onAxis?: (axis: number, value: number) => void
}

export interface Menu<Row> {
  /** Those that show. */
  readonly rows: ComputedRef<readonly Row[]>
  /** The name of the row that has the focus. Whoever sets it moves the browser's focus too. */
  readonly focused: Ref<string | null>
  /** Makes an element the row of this name. */
  bind(name: string): Record<string, unknown>
  /** Round and round. */
  move(step: Step): boolean
  /** Presses what has the focus. */
  press(): boolean
}

const { A, B, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } = GAMEPAD_BUTTONS

type Wish = 'up' | 'down' | 'left' | 'right' | 'press' | 'back'

const KEYS: Readonly<Record<string, Wish | undefined>> = {
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  Enter: 'press',
  NumpadEnter: 'press',
  Space: 'press',
  Escape: 'back',
}

const BUTTONS: Readonly<Record<number, Wish | undefined>> = {
  [DPAD_UP]: 'up',
  [DPAD_DOWN]: 'down',
  [DPAD_LEFT]: 'left',
  [DPAD_RIGHT]: 'right',
  [A]: 'press',
  [B]: 'back',
}

/** The menus that are open, the last one in front. It alone is heard. */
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
 * Only what goes down while the menu is open counts. A menu that opens over another silences it, and gives the focus
 * back when it closes: a panel without rows does just that.
 */
export function useMenu<Row extends MenuRow>(options: MenuOptions<Row>): Menu<Row> {
  const { isShown = () => true, startsFocused, repeats, goBack, keys = {}, buttons = {}, onAxis } = options
  const id = useId()
  const isFront = () => openMenus.at(-1) === id
  const rows = computed(() => (options.rows?.() ?? []).filter(({ isHidden }) => !isHidden))
  const reachable = computed(() => rows.value.filter(({ isDisabled }) => !isDisabled))
  const focused = ref<string | null>(null)
  /** Whoever points sees what is pressed, without a ring around it. */
  const isPointing = ref(false)
  const placeIn = (list: readonly Row[]) => list.findIndex(({ name }) => name === focused.value)

  function open(isOpen: boolean) {
    const place = openMenus.indexOf(id)
    if (place >= 0) openMenus.splice(place, 1)
    if (isOpen) openMenus.push(id)
    isPointing.value = false
    focused.value = (isOpen && startsFocused && reachable.value[0]?.name) || null
  }
  watch(isShown, open, { immediate: true })
  onScopeDispose(() => {
    moveBrowserFocus(null, focused.value) // its elements may still be fading
    open(false)
  })

  // A row that goes leaves the focus to the one that takes its place.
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

  function press(): boolean {
    const { activeElement } = document
    const row = reachable.value.find(({ name, isMain }) => (focused.value ? name === focused.value : isMain))
    if (focused.value && isPressable(activeElement)) (activeElement as HTMLElement).click()
    else row?.act?.()
    return row !== undefined
  }

  /** Each tells whether the menu had a use for it. */
  const fulfil: Readonly<Record<Wish, () => boolean>> = {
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

  function hear(own: (() => void) | undefined, wish: Wish | undefined): boolean {
    own?.()
    return own !== undefined || (wish !== undefined && fulfil[wish]())
  }
  const heard = { isShown: isFront, repeatDirections: repeats }
  useMenuKeyboard({ ...heard, onPress: (code, printed) => hear(keys[code] ?? keys[printed], KEYS[code]) })
  useMenuGamepad({
    ...heard,
    emulateStickAsDpad: !onAxis,
    onAxis,
    onPress: (button) => hear(buttons[button], BUTTONS[button]),
  })

  function bind(name: string) {
    const row = () => rows.value.find((row) => row.name === name)
    return {
      id: `${id}-${name}`,
      disabled: row()?.isDisabled || undefined,
      class: { 'gamepad-focused': focused.value === name && !isPointing.value },
      onClick(event: MouseEvent) {
        if (!isPressable(event.currentTarget)) return
        event.stopPropagation() // a game that goes on would coo at it
        row()?.act?.()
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

  return { rows, focused, bind, move, press }
}
