/** The device with which the player steers. */
export type Device = 'phone' | 'controller' | 'keyboard'

/** A part of a line of the tutorial. A plain string is a text key under "tutorial". */
export type Fragment =
  | string
  | { text: string; look: 'quiet' | 'red' | 'clue' }
  /** A drawn key. While the player holds down the key with this `code`, the drawing is pressed too. */
  | { cap: string; code?: string; size?: 'small' | 'large' }
  | { button: string }
  | { drawing: 'moveKeys' | 'stick' | 'mouse' | 'wheel' | 'seeds' }

type Line = readonly Fragment[]

const up = { cap: '▲', size: 'small' } as const
const down = { cap: '▼', size: 'small' } as const

/** The line of each step: one for all devices, or one for each of them. */
const LINES: readonly (Line | Record<Device, Line>)[] = [
  {
    phone: ['turnMobile'],
    controller: [{ drawing: 'stick' }, { text: 'leftStick', look: 'quiet' }, 'toFly'],
    keyboard: ['use', { drawing: 'moveKeys' }, 'toFly'],
  },
  {
    phone: ['cooMobile'],
    controller: ['press', { button: 'A' }, 'toCallOut'],
    keyboard: ['press', { cap: '␣', code: 'Space', size: 'large' }, 'or', { drawing: 'mouse' }, 'toCallOut'],
  },
  {
    phone: [up, down, 'toAdjustAltitude'],
    controller: [{ cap: 'RT' }, { cap: 'LT' }, 'toAdjustAltitude'],
    keyboard: [up, down, 'or', { drawing: 'wheel' }, 'toAdjustAltitude'],
  },
  ['findSoulmate'],
  ['pickUpBirdseed', { drawing: 'seeds' }, 'toCallFarther'],
  ['rejectedPigeons', { text: 'rejectedWord', look: 'red' }],
  ['receiveClue', { text: 'receiveClueWord', look: 'clue' }],
  {
    phone: ['openMapMobile'],
    controller: ['press', { button: '≡' }, 'toOpenMap'],
    keyboard: ['press', { cap: 'Esc' }, 'or', { cap: 'M' }, 'toOpenMap'],
  },
  ['goodLuck'],
]

const CLUES = 6

export function tutorialLine(step: number, device: Device, cluesEnabled: boolean): Line {
  if (step === CLUES && !cluesEnabled) return ['receiveNoClues']
  const line = LINES[step]
  return 'phone' in line ? line[device] : line
}

/**
 * Splits a text into its lines, and these into parts. `<u>` underlines and `<br>` breaks the line: everything else is
 * text.
 */
export const readMarkup = (text: string): { text: string; isUnderlined: boolean }[][] =>
  text.split(/<br ?\/?>/).map((line) =>
    line
      .split(/<u>(.*?)<\/u>/)
      .map((part, index) => ({ text: part, isUnderlined: index % 2 === 1 }))
      .filter(({ text }) => text),
  )
