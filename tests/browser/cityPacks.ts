/*
 * Packs four tiles of Amsterdam into a temporary folder, serves them through a connection with
 * planned faults, and drives a phone page that downloads them. The object from `createConnection`
 * is shared: the server consults it, while the test switches it from its first phase to its second
 * and reads its log of files. That log is compared with the list that `packMiddleOfAmsterdam`
 * returns, so both must write paths the same way. The flight comes last, after the pack server has
 * closed.
 */
import assert from 'node:assert/strict'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Page } from 'playwright-core'
import { builders } from '../../assets/builders'
import { cityFile, filesOf } from '../../assets/cities/files'
import { writePack } from '../../assets/cities/pack'
import { AssetTree } from '../../assets/tree'
import { projectRoot } from '../../scripts/load.mjs'
import { servePacks } from '../../scripts/phone/servePacks'
import { servePhone } from '../../scripts/phone/servePhone'
import { flyUnseen, open, pretendStrongPhone, skipSplash } from '../tools'

/** A phone downloads a city over a connection that breaks twice, and flies over it without a network. */
export default async function (browser: Browser): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'phone-'))
  const files = await packMiddleOfAmsterdam(folder)
  const connection = createConnection()
  const packs = await servePacks(folder, connection)
  const phone = await servePhone(join(folder, 'phone'), packs.address)
  try {
    const options = { viewport: { width: 180, height: 320 }, hasTouch: true, isMobile: true }
    const page = await open(browser, `${phone.address}/phone.html`, options, pretendStrongPhone)
    await skipSplash(page)
    await page.evaluate(saveGameInTheMiddle)
    await page.getByRole('button', { name: 'Single Player' }).tap()
    await page.waitForSelector('h1:text-is("Amsterdam")')

    // The pattern accepts a size of one digit, so "(12 MB)" would not match. The locator is looked
    // up again at each tap, so the button must still have such a label after the failed download.
    const download = page.getByRole('button', { name: /^Download to Play \(\d MB\)/ })
    const resume = page.getByRole('button', { name: 'Continue' })
    await download.tap()
    await page.getByRole('alert').waitFor()
    assert.equal(await resume.count(), 0, 'half a city cannot be entered')
    connection.mend()
    await download.tap()
    await resume.waitFor()
    // The log holds the six files from before the alert plus those sent after it. A file that is
    // fetched again although it had already arrived would be in the log twice and fail the
    // comparison.
    assert.deepEqual(connection.sent().sort(), files, 'each file comes once')

    // Closing the server before the flight leaves the page nothing to download from. `finally`
    // closes it once more, so `close` has to accept a second call.
    await packs.close()
    await fliesOffline(page, () => resume.tap())
  } finally {
    await Promise.all([phone.close(), packs.close()])
    await rm(folder, { recursive: true })
  }
}

/**
 * Writes the four middle tiles of Amsterdam into `folder`, as phones download them. Resolves with the paths of the
 * files.
 */
async function packMiddleOfAmsterdam(folder: string): Promise<string[]> {
  const tree = new AssetTree(projectRoot, builders)
  const files = new Map<string, string>()
  const isMiddle = (path: string) => {
    const file = cityFile(path)
    // Columns 2 and 3 crossed with rows 2 and 3 give four tiles. They meet at 3 * `tileSize`,
    // where the saved game puts the bird.
    return file && 'key' in file && [file.gx, file.gz].every((place) => place === 2 || place === 3)
  }
  await Promise.all(
    filesOf('amsterdam')
      .filter(isMiddle)
      .map(async (path) => files.set(path, (await tree.file(path)) ?? '')),
  )
  await tree.close()
  await writePack('amsterdam', files, folder)
  // Paths under `maps/` are dropped, and the others lose their `amsterdam/` prefix, just as
  // `faultOf` shortens the paths it logs.
  return [...files.keys()].flatMap((path) => (path.startsWith('maps/') ? [] : path.replace('amsterdam/', ''))).sort()
}

/**
 * Makes a connection that breaks after six files. After `mend` it breaks only once more, and sends only half of one
 * file.
 */
function createConnection() {
  const sent: string[] = []
  let isMended = false
  let requests = 0
  return {
    sent: () => sent,
    mend() {
      isMended = true
      requests = 0
    },
    faultOf(path: string) {
      // The manifest is neither counted nor logged, so reading it again doesn't shift the faults.
      if (path.endsWith('manifest.json')) return
      requests++
      // Before `mend`, requests 1 to 6 pass and each later one breaks. Afterwards the count
      // restarts: 1 passes, 2 breaks, 3 passes, 4 is cut in half, and the rest pass. Faulty
      // requests return before the log is written.
      if (isMended ? requests === 2 : requests > 6) return 'break'
      if (isMended && requests === 4) return 'half'
      sent.push(path.replace('/amsterdam/', ''))
    },
  } as const
}

/** Script for the page that saves a game in the middle of Amsterdam. */
const saveGameInTheMiddle = `(async () => {
  const { useGameStore } = await import('/src/state/store.ts')
  const store = useGameStore()
  await store.switchCity('amsterdam')
  const middle = 3 * store.worldConfig.tileSize
  store.updatePlayerPosition({ x: middle, y: 100, z: middle })
  await store.saveAutosave()
})()`

async function fliesOffline(page: Page, start: () => Promise<void>): Promise<void> {
  const asked: string[] = []
  // Listening starts before the tap on the button, or the first requests of the flight would be
  // missed.
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await start()
  await flyUnseen(page)
  await page.waitForFunction(() => {
    const tiles = [...(window.game?.world?.cityGrid.gridSections.values() ?? [])]
    return tiles.filter(({ loaded }) => loaded).length === 4
  })
  const elsewhere = asked.filter((path) => /^\/(tiles|streets|places)\//.test(path))
  assert.deepEqual(elsewhere, [], "all of the city comes from the phone's own files")
}
