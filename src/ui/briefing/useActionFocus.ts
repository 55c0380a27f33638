import { type Ref, ref } from 'vue'

/** The gamepad's way through buttons that come and go. At first none has the focus. */
export function useActionFocus<Name extends string>(names: Ref<Name[]>, actions: Record<Name, () => void>) {
  const focused = ref<Name | null>(null) as Ref<Name | null>
  return {
    focused,
    moveFocus(step: 1 | -1) {
      const { length } = names.value
      const from = focused.value ? names.value.indexOf(focused.value) : -1
      focused.value = names.value[(from + step + length) % length]
    },
    activateFocused() {
      if (focused.value && names.value.includes(focused.value)) actions[focused.value]()
      else focused.value = names.value[0]
    },
  }
}
