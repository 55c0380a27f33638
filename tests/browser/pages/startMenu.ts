import { createPinia } from 'pinia'
import { createApp, h, ref } from 'vue'
import { i18n } from '@/i18n/i18n'
import StartMenu from '@/ui/menu/StartMenu.vue'
import '@/ui/theme.css'

declare global {
  interface Window {
    endSplash(): void
  }
}

/**
 * Whether the splash screen covers the menu, until the test calls `endSplash`. With `?return` there is none, as after a
 * game.
 */
const splashActive = ref(!new URLSearchParams(location.search).has('return'))
window.endSplash = () => {
  splashActive.value = false
}

// The menu closes when it starts a game.
const menu = createApp({
  render: () => h(StartMenu, { splashActive: splashActive.value, startVoviroRivu: () => menu.unmount() }),
})
menu.use(createPinia()).use(i18n).mount(document.body)
