import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { CapsuleParams } from '@/tools/capsule/params/capsuleParams'
import { openModule } from '../tools'

const FORMAT = { name: 'Main', width: 96, height: 54 }
const [PROUD, CURIOUS, COOING] = ['1772381242792', '1772381236567', '1772381290650'].map(
  (number) => `./models/pigeon-posed-${number}.glb`,
)

/** The posed pigeon of the posters has the model and the look that were chosen last, however long the files take. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await openModule(browser, address, 'studio')
  const errors: string[] = []
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  const reads: string[] = []
  page.on('request', (request) => request.url().includes('pigeon-posed') && reads.push(request.url()))
  await page.evaluate((format) => window.studio.open(format), FORMAT)

  await change(page, { pigeonSilhouetteModel: CURIOUS })
  await change(page, { pigeonSilhouetteModel: COOING })
  const cooing = await look(page)
  assert.deepEqual(cooing, { birds: 1, material: 'MeshPhongMaterial', layer: 0, hasFeathers: false, left: cooing.left })

  await change(page, { pigeonSilhouetteVtuberLook: true })
  await page.waitForFunction(() => window.studio.posedPigeon(window.poster).hasFeathers)
  assert.deepEqual(await look(page), { ...cooing, material: 'MeshStandardMaterial', layer: 3, hasFeathers: true })
  await change(page, { pigeonSilhouetteVtuberLook: false })
  assert.deepEqual(await look(page), cooing)

  await change(page, { pigeonSilhouetteModel: PROUD })
  const proud = await look(page)
  assert.notEqual(proud.left, cooing.left)
  await change(page, { pigeonSilhouetteModel: COOING })
  assert.deepEqual(await look(page), cooing)
  assert.equal(reads.length, 3, 'no file is read twice')
  assert.deepEqual(errors, [])

  await swapsModel(page, proud.left)
  assert.match(errors[0], /^Failed to swap pigeon silhouette model:/)
  await page.close()
}

/** A model from the user's disk replaces one of the game's own. A file that is no model changes nothing. */
async function swapsModel(page: Page, left: number): Promise<void> {
  const swap = (url: string, name: string) =>
    page.evaluate(
      async ([url, name]) => {
        const { params } = window.poster
        await window.studio.swapPigeonSilhouetteModel(params, url, name)
        window.poster.rebuildScene()
        return params.pigeonSilhouetteModel
      },
      [url, name],
    )
  assert.equal(await swap('data:text/plain,coo', 'coo.glb'), COOING)
  assert.equal(await swap(PROUD, COOING.replace('./models/', '')), COOING)
  assert.equal((await look(page)).left, left)
  assert.equal(await swap(CURIOUS, 'mine.glb'), './models/mine.glb')
  assert.notEqual((await look(page)).left, left)
}

async function change(page: Page, changes: Partial<CapsuleParams>): Promise<void> {
  await page.evaluate((changes) => {
    Object.assign(window.poster.params, changes)
    window.poster.rebuildScene()
  }, changes)
}

const look = (page: Page) =>
  page.evaluate(async () => {
    await window.studio.waitForPosedPigeon(window.poster)
    return window.studio.posedPigeon(window.poster)
  })
