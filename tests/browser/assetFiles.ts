import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

/**
 * Both pages get the game's files with types, ranges and ETags, as from an ordinary web server, and 404 for any other
 * path.
 */
export default async function (_browser: Browser, address: string, built: string): Promise<void> {
  for (const site of [address, built]) {
    const song = `${site}/audio/soundtrack/title_screen_theme.mp3`
    const whole = await fetch(song)
    assert.equal(whole.headers.get('content-type'), 'audio/mpeg')
    const bytes = Buffer.from(await whole.arrayBuffer())

    const part = await fetch(song, { headers: { range: 'bytes=100-199' } })
    assert.deepEqual([part.status, part.headers.get('content-range')], [206, `bytes 100-199/${bytes.length}`])
    assert.deepEqual(Buffer.from(await part.arrayBuffer()), bytes.subarray(100, 200))

    const known = await fetch(song, { headers: { 'if-none-match': whole.headers.get('etag') ?? '' } })
    assert.deepEqual([known.status, whole.headers.get('cache-control')], [304, 'no-cache'])

    for (const nowhere of ['audio/none.mp3', 'tiles/', 'audio/..%2F..%2Fpackage.json']) {
      const { status } = await fetch(`${site}/${nowhere}`, { headers: { accept: 'text/html' } })
      assert.equal(status, 404, `${site}/${nowhere}`)
    }
  }
}
