import { onMounted, onScopeDispose, watch } from 'vue'
import { isSteamBuild } from '@/core/device/platform'
import { useGameStore } from '@/state/store'
import { MenuGamepad, type MenuGamepadOptions } from './MenuGamepad'

interface MenuGamepadUse extends Omit<MenuGamepadOptions, 'onButton'> {
  /** Left out: as long as the menu is mounted. */
  isShown?: () => boolean
  /** One of GAMEPAD_BUTTONS. */
  onPress: (button: number) => void
}

/** The gamepad of a menu: read while the menu shows, the way the player has chosen, and let go with the menu. */
export function useMenuGamepad({ isShown = () => true, onPress, onAxis, ...options }: MenuGamepadUse): MenuGamepad {
  const store = useGameStore()
  const gamepad = new MenuGamepad({
    ...options,
    // Asked again, because a controller that is plugged in also wakes the gamepads of hidden menus.
    onButton: (button, pressed) => pressed && isShown() && onPress(button),
    onAxis: (axis, value) => isShown() && onAxis?.(axis, value),
  })
  const readsSteam = () => isSteamBuild() && store.gamepadInputMode === 'steam'
  watch(readsSteam, (steam) => gamepad.setSteamInputMode(steam), { immediate: true })
  watch(isShown, (shown) => {
    gamepad.stop() // also before a start: the press that opened this menu must not act in it
    if (shown) gamepad.start()
  })
  onMounted(() => isShown() && gamepad.start())
  onScopeDispose(() => gamepad.dispose())
  return gamepad
}
