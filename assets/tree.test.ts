import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { AssetTree } from './tree'

let root: string
beforeEach(async () => {
  root = await mkdtemp(join(tmpdir(), 'assets-'))
})
afterEach(() => rm(root, { recursive: true }))

async function put(path: string, text: string) {
  await mkdir(join(root, path, '..'), { recursive: true })
  await writeFile(join(root, path), text)
}
const open = () => new AssetTree(root, { bells: 'assets/bells.ts' })
const read = async (tree: AssetTree, path: string) => {
  const file = await tree.file(path)
  return file && readFile(file, 'utf8')
}

test('files are made once, remade when their source changes, and never mixed with given ones', async () => {
  // A builder whose files hold the word that is written in its own source.
  const builder = (word: string) => `export const builder = {
    files: ['audio/bell.mp3', 'audio/songs/1.mp3', 'audio/songs/2.mp3'],
    offers: (path) => path.startsWith('tiles/'),
    make: async (path) => path.endsWith('none') ? null : new TextEncoder().encode('${word}'),
  }`
  await put('assets/bells.ts', builder('ding'))

  const first = open()
  expect(await first.makeAll()).toBe(3)
  expect(await first.makeAll()).toBe(0)
  expect(await read(first, 'audio/bell.mp3')).toBe('ding')
  expect(await read(first, 'tiles/oslo/1.glb')).toBe('ding')
  expect(await first.file('tiles/oslo/none')).toBeNull()
  expect(await first.file('audio/../../secret')).toBeNull()

  await put('assets/bells.ts', builder('dong'))
  await put('public/tiles/oslo/2.glb', 'real')
  await put('public/audio/songs/2.mp3', 'real')
  const second = open()
  expect(await second.makeAll()).toBe(2)
  expect(await read(second, 'audio/bell.mp3')).toBe('dong')
  expect(await read(second, 'audio/songs/1.mp3')).toBe('dong')
  expect(await read(second, 'audio/songs/2.mp3')).toBe('real')
  expect(await read(second, 'tiles/oslo/2.glb')).toBe('real')
  expect(await second.file('tiles/oslo/1.glb')).toBeNull()
  expect([...(await second.list())].map(([path, file]) => [path, relative(root, file).split('/')[0]])).toEqual([
    ['audio/bell.mp3', '.made'],
    ['audio/songs/1.mp3', '.made'],
    ['audio/songs/2.mp3', 'public'],
    ['tiles/oslo/2.glb', 'public'],
  ])

  // A server that still runs goes on with its old builder, though a newer server has deleted the builder's module.
  expect(await read(first, 'tiles/rome/1.glb')).toBe('ding')
  await Promise.all([first.close(), second.close()])
})

test('a change makes anew only the cities that depend on it', async () => {
  await put(
    'assets/bells.ts',
    `import { oslo } from './oslo/bell'
    import { rome } from './rome/bell'
    import { ring } from './ring'
    import { table } from '../src/core/cities/table'
    export const builder = {
      files: ['tiles/oslo/1', 'tiles/rome/1'],
      make: async (path) => new TextEncoder().encode(ring(path.includes('oslo') ? oslo() : rome())),
      reads: ['song.txt'],
      cities: { names: ['oslo', 'rome'], of: (path) => path.split('/')[1], facts: (city) => table[city].size },
    }`,
  )
  await put('assets/oslo/bell.ts', `export const oslo = () => 'ding'`)
  await put('assets/rome/bell.ts', `export const rome = () => 'dang'`)
  await put('assets/rome/bell.txt', 'dung')
  await put('src/core/cities/table.ts', 'export const table = { oslo: { size: 1 }, rome: { size: 2 } }')
  await put('song.txt', '')
  const changes: [path: string, text: string, anew: string[]][] = [
    ['assets/ring.ts', 'export const ring = (word) => word', ['oslo', 'rome']],
    ['assets/ring.ts', '/** Loud. */ export const ring = (word: string) => word; export const idle = 1', []],
    ['assets/ring.ts', 'export const ring = (word: string) => word + word', ['oslo', 'rome']],
    ['assets/rome/bell.ts', `import { oslo } from '../oslo/bell'; export const rome = () => oslo()`, ['rome']],
    ['assets/oslo/bell.ts', `export const oslo = () => 'dong'`, ['oslo', 'rome']],
    ['assets/rome/bell.ts', `import text from './bell.txt?raw'; export const rome = () => text`, ['rome']],
    ['assets/rome/bell.txt', 'dang', ['rome']],
    ['src/core/cities/table.ts', `export const table = { oslo: { size: 1 }, rome: { size: 2, colour: 'red' } }`, []],
    ['src/core/cities/table.ts', 'export const table = { oslo: { size: 3 }, rome: { size: 2 } }', ['oslo']],
    ['song.txt', 'la', ['oslo', 'rome']],
  ]
  for (const [path, text, anew] of changes) {
    await put(path, text)
    const tree = open()
    const kept = [...(await tree.list()).keys()].map((file) => file.split('/')[1])
    expect(
      ['oslo', 'rome'].filter((city) => !kept.includes(city)),
      `${path}: ${text}`,
    ).toEqual(anew)
    expect(await tree.makeAll()).toBe(anew.length)
    await tree.close()
  }
})
