import { gunzipSync } from 'fflate'

const GZIP = 0x1f // no text begins with it

/** What a text file of the asset tree says. Those of cities are packed, since not every server packs what it sends. */
export async function readText(answer: Response): Promise<string> {
  const bytes = new Uint8Array(await answer.arrayBuffer())
  return new TextDecoder().decode(bytes[0] === GZIP ? gunzipSync(bytes) : bytes)
}

export const readJson = async (answer: Response) => JSON.parse(await readText(answer))
