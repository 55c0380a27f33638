/** Type code of a PNG in an ICNS file, by its size in pixels. */
const TYPES: Readonly<Record<number, string>> = {
  16: 'icp4',
  32: 'icp5',
  64: 'icp6',
  128: 'ic07',
  256: 'ic08',
  512: 'ic09',
  1024: 'ic10',
}

export const ICNS_SIZES = Object.keys(TYPES).map(Number)

/**
 * Writes Apple's icon file: "icns" and the file's length, then for each picture its type, its length with these eight
 * bytes, and the PNG.
 */
export function writeIcns(
  pictures: readonly { readonly size: number; readonly png: Uint8Array }[],
): Uint8Array<ArrayBuffer> {
  const length = pictures.reduce((sum, { png }) => sum + 8 + png.length, 8)
  const file = new Uint8Array(length)
  const view = new DataView(file.buffer)
  let at = 0
  const begin = (type: string, length: number) => {
    file.set(new TextEncoder().encode(type), at)
    view.setUint32(at + 4, length)
    at += 8
  }
  begin('icns', length)
  for (const { size, png } of pictures) {
    begin(TYPES[size], 8 + png.length)
    file.set(png, at)
    at += png.length
  }
  return file
}
