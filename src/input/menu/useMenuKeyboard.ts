import { onMounted, onScopeDispose, watch } from 'vue'
import { useGameStore } from '@/state/store'
import { isForControl, isTyped } from '../keyboard/focusedControl'
import { effectiveKeyBindings } from '../keyboard/keyBindings'

interface MenuKeyboardUse {
  /** Whether the menu is open. By default it is open as long as the component is mounted. */
  isShown?: () => boolean
  /** Whether a held arrow key counts as pressed again and again. */
  repeatDirections?: boolean
  /**
   * Called when a key is pressed. `code` is its position on the keyboard, `printed` the character that it prints in
   * lower case, empty together with Control, Alt or Meta. Returns whether the menu had a use for the key: then the game
   * does not get it.
   */
  onPress: (code: string, printed: string) => boolean
}

/** How long the coo key must rest before it works in a menu: a player may still be cooing when the menu opens. */
const REST_MS = 300

const printedBy = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): string =>
  ctrlKey || metaKey || altKey ? '' : key.toLowerCase()

/**
 * Reads the keyboard for a menu while it is open, without the keys that the focused control uses itself. A key that is
 * held, or was meant for the previous screen, does not press the focused button either.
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

  function handleKey(event: KeyboardEvent) {
    if (event.defaultPrevented || isTyped(event)) return
    const isPressOfControl = isForControl(event)
    if (!isMeant(event)) {
      if (isPressOfControl) event.preventDefault()
    } else if (!isPressOfControl && onPress(event.code, printedBy(event))) {
      event.preventDefault()
      event.stopPropagation()
    }
  }

  function listen(isOpen: boolean) {
    document.removeEventListener('keydown', handleKey)
    if (!isOpen) return
    shownAt = lastCooAt = performance.now()
    lastKey = ''
    document.addEventListener('keydown', handleKey)
  }
  watch(isShown, listen)
  onMounted(() => listen(isShown()))
  onScopeDispose(() => listen(false))
}
