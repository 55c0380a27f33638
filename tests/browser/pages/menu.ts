import { createPinia } from 'pinia'
import { createApp, h, nextTick, reactive } from 'vue'
import { isForControl } from '@/input/keyboard/focusedControl'
import { noteTouches } from '@/input/menu/touches'
import { useMenu } from '@/input/menu/useMenu'

/** Shows a menu that records what is called. `set` changes its rows, or opens a panel over it. */
export function showMenu() {
  noteTouches()
  const said: string[] = []
  const say = (word: string) => () => void said.push(word)
  const view = reactive({ isShown: false, hasGuest: true, isGuestLocked: false, isPanelOpen: false })

  const Menu = {
    setup() {
      const { rows, focused, bind } = useMenu({
        isShown: () => view.isShown,
        startsFocused: true,
        repeats: true,
        rows: () => [
          { name: 'play', isMain: true, act: say('play') },
          { name: 'locked', isDisabled: true, act: say('locked') },
          { name: 'guest', isHidden: !view.hasGuest, isDisabled: view.isGuestLocked, act: say('guest') },
          { name: 'volume', act: say('mute'), turn: (step) => said.push(step < 0 ? 'quieter' : 'louder') },
          { name: 'code', act: say('typing') },
        ],
        goBack: say('back'),
        keys: { KeyC: say('centre') },
      })
      const row = (name: string) => {
        if (name === 'code') return h('input', bind(name))
        if (name !== 'volume') return h('button', bind(name), name)
        return h('div', { tabindex: -1, ...bind(name) }, [
          name,
          h('button', { class: 'off', onClick: say('off') }, 'off'),
        ])
      }
      return () =>
        view.isShown &&
        h(
          'nav',
          { 'data-focused': focused.value },
          rows.value.map(({ name }) => row(name)),
        )
    },
  }
  const Panel = {
    setup() {
      const close = () => {
        view.isPanelOpen = false
      }
      const { bind } = useMenu({
        isShown: () => view.isPanelOpen,
        rows: () => [{ name: 'done', isMain: true, act: close }],
        goBack: close,
      })
      return () => view.isPanelOpen && h('button', { class: 'done', ...bind('done') }, 'done')
    },
  }
  const app = createApp({ render: () => [h(Menu), h(Panel)] })
  app.use(createPinia()).mount(document.body.appendChild(document.createElement('div')))
  const hear = (event: KeyboardEvent) => isForControl(event) || said.push(`game hears ${event.code}`)
  addEventListener('keydown', hear)

  return {
    async set(changes: Partial<typeof view>) {
      Object.assign(view, changes)
      await nextTick()
    },
    /** Returns the actions called since the last call of this function, and the keys that reached the game. */
    said: () => said.splice(0).join(', '),
    /** Names of the rows that have the focus: `own` in the browser, `told` by the menu, `marked` by their looks. */
    focus() {
      const { activeElement } = document
      const marked = [...document.querySelectorAll('.gamepad-focused')].map(({ id }) => id.split('-').at(-1))
      const own = activeElement?.closest('[id]')?.id.split('-').at(-1) ?? ''
      return { own, marked: marked.join(), told: document.querySelector('nav')?.dataset.focused ?? '' }
    },
    close() {
      removeEventListener('keydown', hear)
      app.unmount()
    },
  }
}
