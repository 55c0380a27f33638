/** A black icon in a square of 24 units. The file has a width and a height, since drawing it on a canvas needs them. */
const icon = (path: string) => async (): Promise<Uint8Array> =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="192" height="192" viewBox="0 0 24 24"><path fill-rule="evenodd" d="${path}"/></svg>`,
  )

/** A speech bubble with three dots. */
export const chatIcon = icon(
  'M4 2h16a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3h-8l-6 5v-5H4a3 3 0 0 1-3-3V5a3 3 0 0 1 3-3z' +
    'M6.5 8.2a1.8 1.8 0 1 0 .01 0zM12 8.2a1.8 1.8 0 1 0 .01 0zM17.5 8.2a1.8 1.8 0 1 0 .01 0z',
)

export const musicNoteIcon = icon('M8 3.6 21 1v15.4a3.6 3 0 1 1-2.4-2.8V6.7l-8.2 1.7v10.9A3.6 3 0 1 1 8 16.5z')
