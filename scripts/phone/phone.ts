import { join } from 'node:path'
import { projectRoot } from '../load.mjs'
import { servePacks } from './servePacks'
import { servePhone } from './servePhone'

/**
 * npm run phone: serves the game as a phone app, which can download the cities that `make-city --pack` has made.
 * `delay` is the time before each answer to a download, in ms.
 */
export default async function startPhone([delay = '20']: string[]): Promise<never> {
  const packs = await servePacks(join(projectRoot, 'packs'), { delay: Number(delay) })
  const { address } = await servePhone(join(projectRoot, '.phone'), packs.address)
  console.log(`An Android phone: ${address}/phone.html\nAn iPhone:        ${address}/phone.html?ios`)
  return new Promise(() => {})
}
