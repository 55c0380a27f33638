import { ref, type ShallowRef } from 'vue'
import { clamp } from '@/core/maths'
import { GAMEPAD_AXES } from '@/input/gamepad/gamepadNames'
import type { Point } from './mapFrame'

/** Pixels that the cursor moves in a frame, with the stick pushed all the way. */
const CURSOR_PX = 8
/** Pixels that the map moves in a frame, with the stick pushed all the way. */
const SCROLL_PX = 4

interface CursorUse {
  /** Called when the cursor has moved. `target` is the element below it. */
  onMove: (point: Point, target: Element | null) => void
  onScroll: (right: number, down: number) => void
}

/** A cursor for gamepads: the left stick moves it, and it clicks on the element below it. The right stick scrolls. */
export function useGamepadCursor(cursor: Readonly<ShallowRef<HTMLElement | null>>, { onMove, onScroll }: CursorUse) {
  /** Whether a gamepad has been used since the mouse was moved last. */
  const isGamepadActive = ref(false)
  const isCursorShown = ref(false)
  const place: Point = { x: 0, y: 0 }
  const below = () => document.elementFromPoint(place.x, place.y)

  function push(right: number, down: number) {
    if (!isCursorShown.value) Object.assign(place, { x: innerWidth / 2, y: innerHeight / 2 })
    isCursorShown.value = true
    place.x = clamp(place.x + CURSOR_PX * right, 0, innerWidth - 1)
    place.y = clamp(place.y + CURSOR_PX * down, 0, innerHeight - 1)
    if (cursor.value) cursor.value.style.translate = `${place.x}px ${place.y}px`
    onMove(place, below())
  }

  return {
    isGamepadActive,
    isCursorShown,

    onAxis(axis: number, value: number) {
      if (!value) return
      isGamepadActive.value = true
      if (axis === GAMEPAD_AXES.LEFT_X) push(value, 0)
      else if (axis === GAMEPAD_AXES.LEFT_Y) push(0, value)
      else if (axis === GAMEPAD_AXES.RIGHT_X) onScroll(SCROLL_PX * value, 0)
      else if (axis === GAMEPAD_AXES.RIGHT_Y) onScroll(0, SCROLL_PX * value)
    },

    click() {
      if (!isCursorShown.value) return
      const { x: clientX, y: clientY } = place
      below()?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
    },

    putAway() {
      isGamepadActive.value = isCursorShown.value = false
    },
  }
}
