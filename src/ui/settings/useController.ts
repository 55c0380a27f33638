import { onScopeDispose, type Ref, watch } from 'vue'

/** Does the player hold a gamepad? A press of it says so; mouse and keys say the contrary, touch says nothing. */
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
