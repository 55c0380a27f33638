/** What the start menu offers, as the title scene shows it: a board on one of two posts. */
export interface MenuEntry {
  readonly name: string
  /** As it is read, in the player's language. */
  readonly text: string
  /** Without it a click on the board only gets a coo. */
  readonly isActive: boolean
  readonly board: Board
}

export interface Board {
  /** The smaller one behind. Its boards are plain, and all hang the same way. */
  readonly isOnSecondPost?: boolean
  /** On the first post: where its arm sets out to. */
  readonly direction?: 'right' | 'left'
  /** It has a point. */
  readonly arrow?: boolean
  readonly scale?: number
  readonly armExtra?: number
  readonly icon?: BoardIcon
}

export interface BoardIcon {
  readonly src: string
  /** Of the board's height. */
  readonly height: number
  /** What a click on just the icon does. */
  readonly action?: string
}
