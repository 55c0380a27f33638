import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { i18n, startLanguage } from './i18n/i18n'

startLanguage()
const pinia = createPinia()
const address = new URLSearchParams(location.search)

if (import.meta.env.DEV && (address.has('seed') || address.has('city'))) {
  const { openFreeCamera } = await import('./tools/freeCamera/openFreeCamera')
  await openFreeCamera(pinia, address)
} else {
  createApp(App).use(pinia).use(i18n).mount('#app')
}
