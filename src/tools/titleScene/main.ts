import { i18n } from '@/i18n/i18n'
import { MenuStage } from '@/menu/MenuStage'
import '@/ui/theme.css'
import { boardsOf, menuEntries } from '@/ui/menu/entries'
import { setupGui } from './setupGui'

/**
 * `/title.html` shows the scene behind the start menu with a panel of its parameters, `?bare` without the panel,
 * `?rose` in the colours that it has once every city is completed.
 */
const query = new URLSearchParams(location.search)
const stage = new MenuStage(document.querySelector('main') as HTMLElement, query.has('rose'))
const idle = () => {}
const entries = boardsOf(menuEntries({ start: idle, multiplayer: idle, settings: idle, credits: idle }), i18n.global.t)
await stage.build(entries)
if (!query.has('bare')) setupGui(stage, entries)
Object.assign(window, { stage })
