import { afterEach, expect, it, vi } from 'vitest'
import { TileLoader } from './TileLoader'

afterEach(() => vi.unstubAllGlobals())

it('reads a scene from a file, and fails with the status when there is none', async () => {
  const file = { asset: { version: '2.0' }, scene: 0, scenes: [{ nodes: [0] }], nodes: [{ name: 'house' }] }
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('here.glb') ? Response.json(file) : new Response('No such page', { status: 404 }),
  )
  const { scene } = await new TileLoader().loadAsync('./tiles/here.glb')
  expect(scene.children[0].name).toBe('house')
  await expect(new TileLoader().loadAsync('./tiles/gone.glb')).rejects.toThrow('404')
})
