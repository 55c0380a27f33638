import { gunzipSync } from 'fflate'

const GZIP = 0x1f // first byte of packed data, with which no text begins

type Answer = Pick<Response, 'arrayBuffer'>

/**
 * Reads a file of the asset tree. The lists of cities are packed with gzip, since not every server compresses files.
 */
export async function readBytes(answer: Answer): Promise<ArrayBuffer> {
  const bytes = await answer.arrayBuffer()
  return new Uint8Array(bytes)[0] === GZIP ? unpack(new Uint8Array(bytes)) : bytes
}

export const readText = async (answer: Answer) => new TextDecoder().decode(await readBytes(answer))

export const readJson = async (answer: Answer) => JSON.parse(await readText(answer))

/** The browser does it in a millisecond; a script holds up the flight by up to 20. Browsers from before 2023 need the script. */
async function unpack(bytes: Uint8Array<ArrayBuffer>): Promise<ArrayBuffer> {
  if (!globalThis.DecompressionStream) return gunzipSync(bytes).slice().buffer
  const stream = new DecompressionStream('gzip')
  const writer = stream.writable.getWriter()
  for (const step of [writer.write(bytes), writer.close()]) step.catch(() => {}) // whoever reads hears of it
  return new Response(stream.readable).arrayBuffer()
}
