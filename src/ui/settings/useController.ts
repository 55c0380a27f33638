import { onScopeDispose, type Ref, watch } from 'vue'

/**
 * Keeps track of whether the player is using a gamepad: yes at first if one is connected, and no once mouse or keys are
 * used. Touch changes nothing. The caller has to set it when a button of the gamepad is pressed.
 */
export function useController(isShown: () => boolean, hasController: Ref<boolean>): void {
  let listening = new AbortController()
  const putAway = (event: Event) => {
    if (!('pointerType' in event) || event.pointerType === 'mouse') hasController.value = false
  }
  watch(
    isShown,
    (shown) => {
      listening.abort()
      if (!shown) return
      listening = new AbortController()
      const options = { signal: listening.signal, passive: true, capture: true }
      for (const type of ['pointermove', 'pointerdown', 'keydown']) addEventListener(type, putAway, options)
      hasController.value = (navigator.getGamepads?.() ?? []).some((pad) => pad !== null)
    },
    { immediate: true },
  )
  onScopeDispose(() => listening.abort())
}
