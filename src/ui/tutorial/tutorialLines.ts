/** What the player holds in the hand. */
export type Device = 'phone' | 'controller' | 'keyboard'

/** A text is the name of a message. */
export type Fragment =
  | string
  | { text: string; look: 'quiet' | 'red' | 'clue' }
  /** A key, and the code that presses the drawn one too. */
  | { cap: string; code?: string; size?: 'small' | 'large' }
  | { button: string }
  | { drawing: 'moveKeys' | 'stick' | 'mouse' | 'wheel' | 'seeds' }

type Line = readonly Fragment[]

const up = { cap: '▲', size: 'small' } as const
const down = { cap: '▼', size: 'small' } as const

/** One line for each step, for all devices or for each. */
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

/** Texts may underline a part, and break the line: `<u>` and `<br>`. Everything else in them is text. */
export const readMarkup = (text: string): { text: string; isUnderlined: boolean }[][] =>
  text.split(/<br ?\/?>/).map((line) =>
    line
      .split(/<u>(.*?)<\/u>/)
      .map((part, index) => ({ text: part, isUnderlined: index % 2 === 1 }))
      .filter(({ text }) => text),
  )
