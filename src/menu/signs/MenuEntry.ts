/** An entry of the start menu, which the title scene shows as a board on one of two posts. */
export interface MenuEntry {
  readonly name: string
  /** Text on the board, in the player's language. */
  readonly text: string
  /** Whether the entry can be chosen. Otherwise a click on its board only plays a coo. */
  readonly isActive: boolean
  readonly board: Board
}

export interface Board {
  /** Whether the board hangs on the second, smaller post. Boards there are plain, and all point the same way. */
  readonly isOnSecondPost?: boolean
  /** Side to which the arm of a board on the first post points before it is turned by its angle. */
  readonly direction?: 'right' | 'left'
  /** Whether the board has a pointed end. */
  readonly arrow?: boolean
  readonly scale?: number
  readonly armExtra?: number
  readonly icon?: BoardIcon
}

export interface BoardIcon {
  readonly src: string
  /** Height of the icon, as a share of the board's height. */
  readonly height: number
  /** Action of a click on the icon alone. */
  readonly action?: string
}
