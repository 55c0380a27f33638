import { buildType } from '@/core/build'
import { isMobile } from '@/core/device/DevicePerformance'
import { isMultiplayerAvailable } from '@/core/device/platform'
import { desktopShell } from '@/host/desktopShell'
import type { MenuRow } from '@/input/menu/useMenu'
import type { Board, MenuEntry } from '@/menu/signs/MenuEntry'
import { linkTo } from './links'

/** A button of the start menu and a board of its title scene. What does nothing is only a board. */
export interface Entry extends MenuRow {
  /** A key of the texts, or a name that is the same in every language. */
  readonly text: string
  readonly board: Board
}

type Act = 'start' | 'multiplayer' | 'settings' | 'credits'

/** The menu of a phone, in a browser too: large buttons. The boards of the title scene are too small for a thumb. */
export const hasPhoneMenu = (): boolean => buildType === 'mobile' || isMobile()

/** From top to bottom, on one post and then on the other. */
export function menuEntries(acts: Readonly<Record<Act, () => void>>): Entry[] {
  const isPhone = hasPhoneMenu()
  const closeApp = desktopShell()?.closeApp
  const entries: Entry[] = [
    { name: 'titleTop', text: 'mainMenu.titleTop', board: {} },
    { name: 'titleBottom', text: 'mainMenu.titleBottom', board: { direction: 'left', scale: 0.8, armExtra: 0.08 } },
    { name: 'start', text: 'mainMenu.singlePlayer', isMain: true, act: acts.start, board: { arrow: true } },
    {
      name: 'multiplayer',
      text: 'mainMenu.multiplayer',
      isHidden: !isMultiplayerAvailable(),
      act: acts.multiplayer,
      board: { arrow: true, direction: 'left' },
    },
    {
      name: 'settings',
      text: 'mainMenu.settings',
      act: acts.settings,
      board: { arrow: true, direction: 'left' },
    },
    { name: 'exit', text: 'mainMenu.exit', isHidden: !closeApp, act: closeApp, board: { arrow: true } },
    {
      name: 'fennock',
      text: 'fennock',
      isHidden: isPhone,
      act: linkTo('fennock'),
      board: {
        isOnSecondPost: true,
        icon: { src: './images/discord-icon.svg', height: 0.35, action: linkTo('discord') && 'discord' },
      },
    },
    {
      name: 'kestoval',
      text: 'kestoval',
      isHidden: isPhone,
      act: linkTo('kestoval'),
      board: { isOnSecondPost: true, icon: { src: './images/music-note-icon.svg', height: 0.55 } },
    },
    { name: 'credits', text: 'credits.title', act: acts.credits, board: { isOnSecondPost: true } },
  ]
  return entries.filter(({ isHidden }) => !isHidden)
}

/** As the title scene wants them. */
export const boardsOf = (entries: readonly Entry[], translate: (text: string) => string): MenuEntry[] =>
  entries.map(({ name, text, act, board }) => ({ name, text: translate(text), isActive: act !== undefined, board }))
