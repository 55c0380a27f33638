import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { projectRoot } from '../scripts/load.mjs'
import { AssetTree } from './tree'

const folders: string[] = []
afterEach(() => Promise.all(folders.splice(0).map((folder) => rm(folder, { recursive: true }))))

test('files are made once, remade when their source changes, and never mixed with given ones', async () => {
  const root = await mkdtemp(join(tmpdir(), 'assets-'))
  folders.push(root)
  const put = async (path: string, text: string) => {
    await mkdir(join(root, path, '..'), { recursive: true })
    await writeFile(join(root, path), text)
  }
  // A workshop that answers with the word written in its own source.
  const workshop = (word: string) => `export const workshop = {
    sources: ['assets/bells.ts'],
    files: ['audio/bell.mp3'],
    offers: (path) => path.startsWith('tiles/'),
    make: async (path) => path.endsWith('none') ? null : new TextEncoder().encode('${word}'),
  }`
  const read = async (tree: AssetTree, path: string) => {
    const file = await tree.file(path)
    return file && readFile(file, 'utf8')
  }
  const open = () => new AssetTree(root, { bells: 'assets/bells.ts' })
  await put('assets/workshops.ts', `export const workshops = { bells: 'assets/bells.ts' }`)
  await put(
    'assets/hand.mjs',
    (await readFile(join(projectRoot, 'assets/hand.mjs'), 'utf8')).replace('../scripts', join(projectRoot, 'scripts')),
  )
  await put('assets/bells.ts', workshop('ding'))

  const first = open()
  expect(await first.makeAll()).toBe(1)
  expect(await first.makeAll()).toBe(0)
  expect(await read(first, 'audio/bell.mp3')).toBe('ding')
  expect(await read(first, 'tiles/oslo/1.glb')).toBe('ding')
  expect(await first.file('tiles/oslo/none')).toBeNull()
  expect(await first.file('audio/../../secret')).toBeNull()
  await first.close()

  await put('assets/bells.ts', workshop('dong'))
  await put('public/tiles/oslo/2.glb', 'real')
  const second = open()
  expect(await second.makeAll()).toBe(1)
  expect(await read(second, 'audio/bell.mp3')).toBe('dong')
  expect(await read(second, 'tiles/oslo/2.glb')).toBe('real')
  expect(await second.file('tiles/oslo/1.glb')).toBeNull()
  expect([...(await second.list())].map(([path, file]) => [path, relative(root, file).split('/')[0]])).toEqual([
    ['audio/bell.mp3', '.made'],
    ['tiles/oslo/2.glb', 'public'],
  ])
  await second.close()
})
