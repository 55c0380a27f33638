import { Mesh, Object3D } from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { mulberry32 } from '@/core/prng'
import { settle, testCity, tileScene } from './testCity'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const at = (gx: number, gz: number) => ({ x: 1000 * (gx + 0.5), z: 1000 * (gz + 0.5) })
const east = { x: 1, z: 0 }

/** The geometries and materials of a scene that have not been disposed of yet. */
function watch(scene: Object3D) {
  const held = new Set<unknown>()
  scene.traverse((part) => {
    if (!(part instanceof Mesh)) return
    for (const thing of [part.geometry, part.material]) {
      held.add(thing)
      thing.addEventListener('dispose', () => held.delete(thing))
    }
  })
  return held
}

describe('a flight over the city', () => {
  it('shows each tile once and frees those behind the bird, however fast it flies', async () => {
    const { city, draw } = await testCity()
    const besideTiles = city.container?.children.length ?? 0
    const held: Set<unknown>[] = []
    const builder = city.proceduralTileBuilder
    city.proceduralTileBuilder = {
      async build(gx, gz, turn) {
        const scene = (await builder?.build(gx, gz, turn)) as Object3D
        held.push(watch(scene))
        return scene
      },
    }
    const random = mulberry32(3)
    city.updateWithFacingDirection(at(5, 5), east)
    await draw()
    for (let i = 0; i < 60; i++) {
      const place = at(Math.floor(12 * random()), Math.floor(12 * random()))
      city.updateWithFacingDirection(place, { x: random() - 0.5, z: random() - 0.5 })
      await draw(Math.floor(4 * random())) // often not enough for a tile to be finished
    }
    city.updateWithFacingDirection(at(5, 5), east)
    await draw()

    expect(city.gridSections.size).toBeLessThanOrEqual(25)
    for (const { loaded, container, gx, gz } of city.gridSections.values()) {
      expect(loaded).toBe(true)
      expect(container.children.filter(({ name }) => name.startsWith('tile')).map(({ name }) => name)).toEqual([
        `tile ${gx},${gz}`,
      ])
    }
    expect(city.container?.children).toHaveLength(besideTiles + city.gridSections.size)
    // Each loaded tile has three geometries. Its materials were replaced by those of the city.
    expect(held.reduce((sum, { size }) => sum + size, 0)).toBe(3 * city.gridSections.size)

    city.dispose()
    city.dispose()
    expect(held.reduce((sum, { size }) => sum + size, 0)).toBe(0)
    expect(city.scene.children).toHaveLength(0)
  })

  it('frees a tile that is loaded after its section was removed, or removed and created again', async () => {
    const { city, holdTiles, draw } = await testCity()
    const held = holdTiles()
    city.createGridSection(2, 2)
    city.createGridSection(2, 2)
    await draw()
    expect(held).toHaveLength(1)
    city.removeGridSection(2, 2)
    city.createGridSection(2, 2)
    await draw()
    const [late, wanted] = [tileScene('late'), tileScene('wanted')]
    const lateMemory = watch(late)
    held[1].arrive(wanted)
    held[0].arrive(late)
    await draw()
    expect(lateMemory.size).toBe(0)
    expect(wanted.parent).toBe(city.gridSections.get('2,2')?.container)

    city.createGridSection(3, 3)
    await draw()
    const unfinished = tileScene()
    const memory = watch(unfinished)
    held[2].arrive(unfinished)
    await settle()
    city.dispose() // while the tile waits for its turn
    await settle()
    expect(memory.size).toBe(0)
  })

  it('has sections in the last row and column, but not beyond', async () => {
    const { city } = await testCity({ tilesX: 3, tilesY: 11 })
    for (const [gx, gz] of [
      [-1, 0],
      [0, -1],
      [3, 0],
      [0, 11],
      [2, 10],
    ])
      city.createGridSection(gx, gz)
    expect([...city.gridSections.keys()]).toEqual(['2,10'])
  })
})

describe('a tile that cannot be loaded', () => {
  it('is requested again after one, two and three seconds, then no more, and leaves no hole in the ground', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { city, holdTiles, draw } = await testCity()
    const held = holdTiles()
    city.updateWithFacingDirection(at(0, 0), east)
    await draw()
    const before = held.length
    const groundBefore = city.ground?.mesh.geometry.drawRange.count
    const failAgain = async () => {
      held[held.length - 1].fail()
      await settle()
      expect(city.ground?.mesh.geometry.drawRange.count).toBe(groundBefore)
    }
    const last = held[held.length - 1]
    const key = `${last.gx},${last.gz}`
    for (const seconds of [1, 2, 3]) {
      await failAgain()
      expect(city.gridSections.has(key)).toBe(false)
      vi.advanceTimersByTime(1000 * seconds - 1)
      expect(city.gridSections.has(key)).toBe(false)
      vi.advanceTimersByTime(1)
      expect(city.gridSections.has(key)).toBe(true)
      await draw()
    }
    await failAgain()
    vi.advanceTimersByTime(60_000)
    expect(held).toHaveLength(before + 3)
    expect(city.gridSections.has(key)).toBe(false)
    expect(warn.mock.calls[0][0]).toBe(
      `Failed to load tile: ./tiles/london/optimized/14_${100 + last.gx}_${200 + last.gz}.glb`,
    )
  })

  it('leaves bare ground on phones, whose tiles are stored on the device, unless its file could be read', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    vi.stubEnv('VITE_BUILD_TYPE', 'mobile')
    vi.resetModules()
    const { city, holdTiles, draw } = await (await import('./testCity')).testCity()
    const held = holdTiles()
    city.createGridSection(2, 2)
    await draw()
    held[0].fail()
    await draw()
    expect(city.gridSections.get('2,2')).toMatchObject({ loaded: false })
    expect(city.ground?.mesh.geometry.drawRange.count).toBe(6)
    expect(city._tileRetryTimers.size).toBe(0)

    vi.spyOn(city, 'removeGLTFDuplicates').mockImplementationOnce(() => {
      throw new Error('no memory')
    })
    city.createGridSection(3, 3)
    await draw()
    held[1].arrive(tileScene())
    await draw()
    expect(city._tileRetryTimers.size).toBe(1)
    city.dispose()
  })

  it('is not requested again when the bird has flown on or the game is over', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { city, holdTiles, draw } = await testCity()
    const held = holdTiles()
    city.updateWithFacingDirection(at(2, 2), east)
    await draw()
    held[0].fail()
    await settle()
    city.updateWithFacingDirection(at(8, 8), east)
    vi.advanceTimersByTime(5000)
    expect(city.gridSections.has('1,1')).toBe(false)

    held[held.length - 1].fail()
    await settle()
    city.dispose()
    vi.advanceTimersByTime(5000)
    expect(city.gridSections.size).toBe(0)
  })
})

describe('the start of a game', () => {
  it('waits for its first tiles, which are finished without waiting for frames', async () => {
    const { city, draw } = await testCity()
    city.updateWithFacingDirection(at(5, 5), east)
    const ready = city.waitForInitialTiles(city.gridSections.size)
    expect(city.initialTilesReadyFired).toBe(false)
    await draw(1) // a frame that was requested earlier
    await ready
    expect(city.initialTilesReadyFired).toBe(true)
    expect([...city.gridSections.values()].every(({ loaded }) => loaded)).toBe(true)
    await new Promise((done) => setTimeout(done, 50)) // tenants are called without frames too
    await draw()

    city.updateWithFacingDirection(at(6, 5), east)
    await settle()
    expect([...city.gridSections.values()].some(({ loaded }) => !loaded)).toBe(true)
    await draw()
    expect([...city.gridSections.values()].every(({ loaded }) => loaded)).toBe(true)
  })
})

describe('a dive', () => {
  it('raises the whole city, including new ground, and lowers it to its old height', async () => {
    const { city } = await testCity()
    const lantern = { lift: 0, y: -290 }
    const raise = (lift: number, change: number) => Object.assign(lantern, { lift, y: lantern.y + change })
    city.tenants.moveIn({ lantern: { raise, dispose() {} } })
    const heights = () => [city.container?.position.y, city.ground?.mesh.position.y, lantern]
    city.createGridSection(2, 3)
    city.setSwoopOffset(40)
    city.createGridSection(3, 3)
    expect(heights()).toEqual([-110, -265, { lift: 40, y: -250 }])
    city.setSwoopOffset(40)
    city.setSwoopOffset(0)
    expect(heights()).toEqual([-150, -305, { lift: 0, y: -290 }])
  })

  it('raises all tiles, also when a tile asks for its place before the next frame', async () => {
    const { city } = await testCity()
    const tiles = [new Object3D(), new Object3D()]
    for (const tile of tiles) tile.matrixAutoUpdate = false
    city.container?.add(...tiles)
    city.setSwoopOffset(40)
    tiles[0].updateWorldMatrix(true, false)
    city.container?.updateMatrixWorld() // as in the next frame
    expect(tiles.map(({ matrixWorld }) => matrixWorld.elements[13])).toEqual([-110, -110])
  })
})
