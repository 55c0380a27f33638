import { gunzipSync } from 'fflate'

const GZIP = 0x1f // first byte of packed data, with which no text begins

/**
 * Reads a text file of the asset tree. Those of cities are packed with gzip, since not every server compresses files.
 */
export async function readText(answer: Response): Promise<string> {
  const bytes = new Uint8Array(await answer.arrayBuffer())
  return new TextDecoder().decode(bytes[0] === GZIP ? await unpack(bytes) : bytes)
}

export const readJson = async (answer: Response) => JSON.parse(await readText(answer))

/** The browser does it in a millisecond; a script holds up the flight by up to 20. Browsers from before 2023 need the script. */
async function unpack(bytes: Uint8Array<ArrayBuffer>): Promise<ArrayBuffer | Uint8Array> {
  if (!globalThis.DecompressionStream) return gunzipSync(bytes)
  const stream = new DecompressionStream('gzip')
  const writer = stream.writable.getWriter()
  for (const step of [writer.write(bytes), writer.close()]) step.catch(() => {}) // whoever reads hears of it
  return new Response(stream.readable).arrayBuffer()
}
