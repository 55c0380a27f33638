import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'

const pinia = createPinia()
const address = new URLSearchParams(location.search)

if (import.meta.env.DEV && (address.has('seed') || address.has('city'))) {
  const { openFreeCamera } = await import('./tools/freeCamera/openFreeCamera')
  await openFreeCamera(pinia, address)
} else {
  createApp(App).use(pinia).mount('#app')
}
