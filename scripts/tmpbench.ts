import { filesOf } from '../assets/cities/files'
import { AssetTree } from '../assets/tree'
import { workshops } from '../assets/workshops'
import { projectRoot } from './load.mjs'
export default async function () {
  const tree = new AssetTree(projectRoot, workshops)
  for (const city of ['london','tokyo'] as const) {
  const t = performance.now()
  const files = filesOf(city).filter((f) => f.startsWith('streets/'))
  await Promise.all(files.slice(0,20).map((f) => tree.file(f)))
  console.log('20', performance.now() - t)
  await Promise.all(files.map((f) => tree.file(f)))
  console.log(city, files.length, performance.now() - t)
  }
  await tree.close()
}
