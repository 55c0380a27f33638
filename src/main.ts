import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { buildType } from './core/build'
import { learnCarriedCities } from './core/cityCatalogue'
import { i18n, startLanguage } from './i18n/i18n'
import './ui/theme.css'

startLanguage()
const pinia = createPinia()
const address = new URLSearchParams(location.search)
const isDoorOpen = import.meta.env.DEV && (address.has('seed') || address.has('city'))

if (import.meta.env.PROD && buildType !== 'mobile') await learnCarriedCities() // phones download their cities
if (isDoorOpen) {
  const { enterCity } = await import('./tools/door')
  await enterCity(pinia, address)
}
if (!isDoorOpen || !address.has('free')) {
  const app = createApp(App, { startsAtOnce: isDoorOpen }).use(pinia).use(i18n).mount('#app')
  if (import.meta.env.DEV) Object.assign(window, { app })
}
