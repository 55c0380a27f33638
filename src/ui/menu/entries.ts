import { buildType } from '@/core/build'
import { isMobile } from '@/core/device/DevicePerformance'
import { isMultiplayerAvailable } from '@/core/device/platform'
import { desktopShell } from '@/host/desktopShell'
import type { MenuRow } from '@/input/menu/useMenu'
import type { Board, MenuEntry } from '@/menu/signs/MenuEntry'
import { linkTo } from './links'

/** Entry of the start menu: a button, and a board of the title scene. An entry without `act` is only a board. */
export interface Entry extends MenuRow {
  /** Text key of the label, or a name that is the same in every language. */
  readonly text: string
  readonly board: Board
}

type Act = 'start' | 'multiplayer' | 'settings' | 'credits'

/**
 * Whether the menu has large buttons instead of the title scene, whose boards are too small for a thumb. Phones have
 * them in a browser too.
 */
export const hasPhoneMenu = (): boolean => buildType === 'mobile' || isMobile()

/** Makes the entries in the order of the boards: from top to bottom, on one post and then on the other. */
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

/** Converts the entries to the boards of the title scene. */
export const boardsOf = (entries: readonly Entry[], translate: (text: string) => string): MenuEntry[] =>
  entries.map(({ name, text, act, board }) => ({ name, text: translate(text), isActive: act !== undefined, board }))
