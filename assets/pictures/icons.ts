/** Signs of one colour in a square of 24, with a size of their own: whoever draws them on a canvas asks for it. */
const icon = (path: string) => async (): Promise<Uint8Array> =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="192" height="192" viewBox="0 0 24 24"><path fill-rule="evenodd" d="${path}"/></svg>`,
  )

/** Two who talk: a bubble with three dots, and another one behind it. */
export const chatIcon = icon(
  'M3 3h13a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H9l-4.5 4v-4H3a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2z' +
    'M5 7.6a1.4 1.4 0 1 0 .01 0zM9.5 7.6a1.4 1.4 0 1 0 .01 0zM14 7.6a1.4 1.4 0 1 0 .01 0z' +
    'M19.6 8H21a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-.8v3.4L16 19h-5l2.2-2.4H17a2.6 2.6 0 0 0 2.6-2.6z',
)

export const musicNoteIcon = icon('M8 3.6 21 1v15.4a3.6 3 0 1 1-2.4-2.8V6.7l-8.2 1.7v10.9A3.6 3 0 1 1 8 16.5z')
