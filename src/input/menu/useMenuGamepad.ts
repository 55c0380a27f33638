import { onMounted, onScopeDispose, watch } from 'vue'
import { isSteamBuild } from '@/core/device/platform'
import { useGameStore } from '@/state/store'
import { MenuGamepad, type MenuGamepadOptions } from './MenuGamepad'

interface MenuGamepadUse extends Omit<MenuGamepadOptions, 'onButton'> {
  /** Whether the menu is open. By default it is open as long as the component is mounted. */
  isShown?: () => boolean
  /** Called when one of GAMEPAD_BUTTONS is pressed. */
  onPress: (button: number) => void
}

/** Reads the gamepad for a menu while it is open, through the browser or Steam Input, as the player has chosen. */
export function useMenuGamepad({ isShown = () => true, onPress, onAxis, ...options }: MenuGamepadUse): MenuGamepad {
  const store = useGameStore()
  const gamepad = new MenuGamepad({
    ...options,
    // `isShown` is checked again, because plugging in a controller also starts the pollers of closed menus.
    onButton: (button, pressed) => pressed && isShown() && onPress(button),
    onAxis: (axis, value) => isShown() && onAxis?.(axis, value),
  })
  const readsSteam = () => isSteamBuild() && store.gamepadInputMode === 'steam'
  watch(readsSteam, (steam) => gamepad.setSteamInputMode(steam), { immediate: true })
  watch(isShown, (shown) => {
    gamepad.stop() // before a start, too: the press that opened this menu must not act in it
    if (shown) gamepad.start()
  })
  onMounted(() => isShown() && gamepad.start())
  onScopeDispose(() => gamepad.dispose())
  return gamepad
}
