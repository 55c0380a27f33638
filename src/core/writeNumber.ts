const format = new Intl.NumberFormat() // the first one of a page takes 100 ms and more: never in a frame

/** As the player's device groups the digits. */
export const writeNumber = (value: number): string => format.format(value)
