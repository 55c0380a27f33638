import { createPinia } from 'pinia'
import { type ComponentPublicInstance, createApp } from 'vue'
import App from './App.vue'
import { appBus } from './core/appBus'
import { OPEN_TOOLS } from './game/context'
import { desktopShell } from './host/desktopShell'
import { i18n, startLanguage } from './i18n/i18n'
import { noteTouches } from './input/menu/touches'
import { useGameStore } from './state/store'
import { isCapsulePage } from './tools/capsule/isCapsulePage'
import { provideRoundRect } from './ui/roundRect'
import './ui/theme.css'

const pinia = createPinia()
const address = new URLSearchParams(location.search)
const startsAtOnce = import.meta.env.DEV && (address.has('seed') || address.has('city'))

if (isCapsulePage(location)) {
  const { default: CapsuleScene } = await import('./tools/capsule/CapsuleScene.vue')
  createApp(CapsuleScene).mount('#app')
} else await startGame()

async function startGame(): Promise<void> {
  await startLanguage()
  if (startsAtOnce) {
    const { enterCity } = await import('./tools/enterCity')
    await enterCity(pinia, address)
  }
  if (!startsAtOnce || !address.has('free')) startApp()
}

function startApp(): void {
  provideRoundRect()
  noteTouches()
  const shell = desktopShell()
  shell?.reportStartupMilestone?.('renderer-bootstrap')
  const app = createApp(App, { startsAtOnce })
  app.config.errorHandler = reportError
  app.config.globalProperties.$bus = appBus
  if (import.meta.env.DEV && address.has('tune')) {
    app.provide(OPEN_TOOLS, async (game) => (await import('./tools/tuning/openTuning')).openTuning(game))
  }
  const root = app.use(pinia).use(i18n).mount('#app')
  shell?.reportStartupMilestone?.('ui-mounted')
  Object.assign(useGameStore(), { $bus: appBus })
  Object.assign(window, { $bus: appBus })
  if (import.meta.env.DEV) Object.assign(window, { app: root })
}

/** Logs and reports the error of a component. The other components go on. */
function reportError(error: unknown, component: ComponentPublicInstance | null, info: string): void {
  console.error('[ui] Unhandled component error:', info, error)
  const { message, stack } = error instanceof Error ? error : { message: String(error), stack: '' }
  const name = component?.$options.name ?? component?.$options.__name ?? 'unknown'
  desktopShell()?.reportRendererError?.('ui-component', { info, component: name, message, stack: stack ?? '' })
}
