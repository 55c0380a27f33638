import { gunzipSync } from 'fflate'

const GZIP = 0x1f // first byte of packed data, with which no text begins

/**
 * Reads a text file of the asset tree. Those of cities are packed with gzip, since not every server compresses files.
 */
export async function readText(answer: Response): Promise<string> {
  const bytes = new Uint8Array(await answer.arrayBuffer())
  return new TextDecoder().decode(bytes[0] === GZIP ? gunzipSync(bytes) : bytes)
}

export const readJson = async (answer: Response) => JSON.parse(await readText(answer))
