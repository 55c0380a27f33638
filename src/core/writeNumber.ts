// Creating the first formatter of a page takes over 100 ms, so this must not happen during a flight.
const format = new Intl.NumberFormat()

/** Formats a number with the digit grouping of the player's device, such as "1,234". */
export const writeNumber = (value: number): string => format.format(value)
