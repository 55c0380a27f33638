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

/** As after a game with `?return`, else under a splash that ends when the test says so. A game that starts closes it. */
const splashActive = ref(!new URLSearchParams(location.search).has('return'))
window.endSplash = () => {
  splashActive.value = false
}

const menu = createApp({
  render: () => h(StartMenu, { splashActive: splashActive.value, startVoviroRivu: () => menu.unmount() }),
})
menu.use(createPinia()).use(i18n).mount(document.body)
