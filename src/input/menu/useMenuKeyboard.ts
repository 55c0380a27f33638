import { onMounted, onScopeDispose, watch } from 'vue'
import { useGameStore } from '@/state/store'
import { isForControl, isTyped } from '../keyboard/focusedControl'
import { effectiveKeyBindings } from '../keyboard/keyBindings'

interface MenuKeyboardUse {
  /** Left out: as long as the menu is mounted. */
  isShown?: () => boolean
  /** An arrow key that is held presses again and again. */
  repeatDirections?: boolean
  /**
   * The key's place on the keyboard, and what it prints in lower case, unless it is pressed together with Control and its
   * like. True: the menu had a use for it, and the game must not hear it.
   */
  onPress: (code: string, printed: string) => boolean
}

/** Whoever coos as a menu opens does not press its button: the coo key must have rested so long. */
const REST_MS = 300

const printedBy = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): string =>
  ctrlKey || metaKey || altKey ? '' : key.toLowerCase()

/**
 * The keyboard of a menu: what goes down while the menu shows, and is not for the control that has the focus. A key
 * that is held, or was meant for the screen before, presses no button either.
 */
export function useMenuKeyboard({ isShown = () => true, repeatDirections = false, onPress }: MenuKeyboardUse): void {
  const store = useGameStore()
  let shownAt = 0
  let lastCooAt = 0
  let lastKey = ''

  function isMeant({ code, repeat, timeStamp }: KeyboardEvent): boolean {
    if (repeat) return repeatDirections && code === lastKey && code.startsWith('Arrow')
    if (timeStamp < shownAt) return false
    if (timeStamp - lastCooAt < REST_MS && effectiveKeyBindings(store.keyBindings).coo.includes(code)) {
      lastCooAt = timeStamp
      return false
    }
    lastKey = code
    return true
  }

  function hear(event: KeyboardEvent) {
    if (event.defaultPrevented || isTyped(event)) return
    const isPressOfControl = isForControl(event)
    if (!isMeant(event)) {
      if (isPressOfControl) event.preventDefault()
    } else if (!isPressOfControl && onPress(event.code, printedBy(event))) {
      event.preventDefault()
      event.stopPropagation()
    }
  }

  function listen(isHeard: boolean) {
    document.removeEventListener('keydown', hear)
    if (!isHeard) return
    shownAt = lastCooAt = performance.now()
    lastKey = ''
    document.addEventListener('keydown', hear)
  }
  watch(isShown, listen)
  onMounted(() => listen(isShown()))
  onScopeDispose(() => listen(false))
}
