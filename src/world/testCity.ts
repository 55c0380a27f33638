import { BoxGeometry, Group, Mesh, MeshBasicMaterial, type Object3D, PerspectiveCamera, Scene } from 'three'
import { vi } from 'vitest'
import { CityGrid } from './CityGrid'
import type { TileTurn } from './tileSection'

/** Creates a city with tiles of 1000 units. The test controls when tiles are loaded and frames are drawn. */
export async function testCity({ tilesX = 12, tilesY = 12 } = {}) {
  const frames: (() => void)[] = []
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
  vi.stubGlobal('fetch', async () => Response.json([{ x: 10, y: 0, z: 20, scale: 1 }]))
  const camera = new PerspectiveCamera()
  camera.lookAt(1, 0, 0)
  const options = { zoom: 14, baseTileX: 100, baseTileY: 200, tilesX, tilesY, tileSize: 1000 }
  const city = new CityGrid(new Scene(), camera, options)
  city.loader.loadAsync = () => new Promise(() => {}) // there are no files
  await city.initialize()
  city.initialTilesReadyFired = true // in flight
  const built: Group[] = []
  city.proceduralTileBuilder = {
    async build(gx, gz, turn) {
      await turn()
      built.push(tileScene(`tile ${gx},${gz}`))
      return built[built.length - 1]
    },
  }
  return {
    city,
    /** Every scene that the builder has built. */
    built,
    /** From now on tiles are loaded when the test calls `arrive`, or fail when it calls `fail`. */
    holdTiles() {
      const held: { gx: number; gz: number; turn: TileTurn; arrive(scene: Object3D): void; fail(): void }[] = []
      city.proceduralTileBuilder = {
        build: (gx, gz, turn) =>
          new Promise((arrive, reject) =>
            held.push({ gx, gz, turn, arrive, fail: () => reject(new Error('no tile')) }),
          ),
      }
      return held
    },
    /** Draws frames until no more are requested, or until `most` frames are drawn. */
    async draw(most = Number.POSITIVE_INFINITY) {
      await settle()
      for (let drawn = 0; frames.length && drawn < most; drawn++) {
        for (const frame of frames.splice(0)) frame()
        await settle()
      }
    },
  }
}

/** Lets all promises finish that don't wait for a frame. */
export async function settle(): Promise<void> {
  for (let i = 0; i < 5; i++) await new Promise((done) => setImmediate(done)) // reading a response takes more than one
}

/** The scene of a tile with a house, a road and a pond. The house has a seed in its vertices. */
export function tileScene(name = 'tile'): Group {
  const mesh = (meshName: string, material: string) => {
    const part = new Mesh(new BoxGeometry(10, 10, 10), new MeshBasicMaterial({ name: material }))
    part.name = meshName
    return part
  }
  const house = mesh('houses', 'generic')
  house.geometry.setAttribute('uv1', house.geometry.getAttribute('uv'))
  const scene = new Group().add(house, mesh('lanes', 'road_protected'), mesh('pond', 'water_protected'))
  scene.name = name
  return scene
}
