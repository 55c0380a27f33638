/*
 * Checks that text comes out the same whether packed or plain, with the browser's own unpacker and
 * with the script.
 */
import { gzipSync, strToU8 } from 'fflate'
import { afterEach, expect, it, vi } from 'vitest'
import { readText } from './readText'

afterEach(() => vi.unstubAllGlobals())

it.each(['a browser that unpacks', 'an old browser'])('reads packed and plain text in %s', async (browser) => {
  if (browser === 'an old browser') vi.stubGlobal('DecompressionStream', undefined)
  const text = '["Königsallee", "银座"]'
  const packed = gzipSync(strToU8(text)) as Uint8Array<ArrayBuffer>
  expect(await readText(new Response(text))).toBe(text)
  expect(await readText(new Response(packed))).toBe(text)
  // The cut data still begins like gzip, so unpacking starts and has to fail.
  await expect(readText(new Response(packed.subarray(0, 20)))).rejects.toThrow()
})
