import { createCanvas } from '@napi-rs/canvas'
import { BoxGeometry, Group, Mesh, Texture, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { latLonToWorld, tileCenterLonLat } from '@/core/tileMaths'
import type { TileSection } from '../tileSection'
import { createLabel, type LabelPlan, updateLabel } from './labels'
import type { LonLat, PlaceItem } from './PlaceFiles'
import { StreetLabels } from './StreetLabels'
import { addMetrics, type KnownMetrics, placeSign, SIGN_HEIGHT } from './signs'
import { boundsOfName, doNamesOverlap, normalizeName, streetMidpoint } from './streetNames'
import { TextAtlas } from './TextAtlas'

const letters = { strip: 0, width: 100, fontSize: 44 }
const plan = (kind: LabelPlan['kind'], angle = 0, key = kind as string): LabelPlan => ({
  kind,
  text: () => key,
  key,
  place: { x: 0, z: 0 },
  angle,
})

describe('a label', () => {
  it.each([
    ['landmark', [0, -150, 1199], 1 / 300],
    ['landmark', [0, -150, 1201], 0],
    ['street', [950, -150, 0], 1 - 50 / 1100],
    ['area', [1000, -97, 0], 0], // too flat to read
    ['area', [1000, 103, 0], 0.5],
  ] as const)('of a %s seen from %j', (kind, [x, y, z], opacity) => {
    const label = createLabel(plan(kind), letters, 0)
    label.presence = 1
    updateLabel(label, new Vector3(x, y, z), 0)
    expect(label.opacity).toBeCloseTo(opacity, 2)
  })

  it('turns so that it can be read, but an area name stays still while the bird flies over it', () => {
    const turns = (kind: LabelPlan['kind'], z: number) => {
      const label = createLabel(plan(kind), letters, 0)
      updateLabel(label, new Vector3(0, 300, z), 0)
      return label.turn
    }
    expect([turns('street', 50), turns('street', -50)]).toEqual([0, Math.PI])
    expect([turns('area', -50), turns('area', -800)]).toEqual([0, Math.PI])
  })
})

describe('the name of a street', () => {
  const frame = { zoom: 14, baseTileX: 8186, baseTileY: 5447, tileSize: 1523 }
  const { lonRad, latRad } = tileCenterLonLat(14, 8186, 5447)
  const at = (dx: number, dy: number): LonLat => [(lonRad * 180) / Math.PI + dx, (latRad * 180) / Math.PI + dy]
  const street = (...coordinates: LonLat[]): PlaceItem => ({
    name: 'Mall',
    center: at(0, 0),
    coordinates,
    tile_metadata: { tile_x: 8186, tile_y: 5447 },
  })

  it('lies halfway along it', () => {
    const middle = streetMidpoint(frame, street(at(-0.001, 0), at(0, 0), at(0.003, 0)))
    expect(middle?.x).toBeCloseTo(761.5 + 69.3, 0)
    expect(middle?.angle).toBeCloseTo(0)
    expect(streetMidpoint(frame, street(at(0, 0), at(0, 0.002)))?.angle).toBeCloseTo(Math.PI / 2)
    expect(streetMidpoint(frame, street(at(0, 0), at(0, 0)))).toMatchObject({ x: 761.5 })
    expect(streetMidpoint(frame, street(at(0, 0)))).toBeNull()
  })

  it.each([
    ['in line', 0, 60, 0, true],
    ['side by side', 0, 0, 60, false],
    ['side by side on a slope', Math.PI / 4, 43, 43, false],
    ['in line on a slope', Math.PI / 4, 43, -43, true],
    ['far enough apart', 0, 121, 0, false],
  ])('keeps clear of another, %s', (_, angle, x, z, isCovered) => {
    const [a, b] = [boundsOfName('Old Bond Street', { x: 0, z: 0, angle }), boundsOfName('Mall', { x, z, angle })]
    expect(doNamesOverlap(a, b)).toBe(isCovered)
  })

  it.each([
    ['Park Lane', 'park'],
    ['Park Road', 'park'],
    ["St Mary's Street", 'marys'],
    ['Straße des 17. Juni', 'straße des 17 juni'],
    ['甲州街道', '甲州街道'],
  ])('%s is shortened to "%s"', (name, key) => expect(normalizeName(name)).toBe(key))
})

describe('a sign', () => {
  it('stands above the highest part of its landmark, or directly on a model', () => {
    const sign = createLabel(plan('landmark'), letters, 0)
    const known: KnownMetrics = {}
    addMetrics(known, { topY: 40, bottomY: -300, anchorX: 5, anchorZ: 6 })
    addMetrics(known, { topY: -20, bottomY: -290, anchorX: 50, anchorZ: 60 })
    placeSign(sign, known)
    expect(sign).toMatchObject({ x: 5, z: 6, y: 40 + 24 + SIGN_HEIGHT / 2 })
    addMetrics(known, { topY: 10, anchorX: 7, anchorZ: 8, anchorSnug: true, lineMaxDrop: 30 })
    addMetrics(known, { topY: 41, anchorX: 1, anchorZ: 1 })
    placeSign(sign, known)
    expect(sign).toMatchObject({ x: 7, z: 8, y: 41 + 2 + SIGN_HEIGHT / 2, pole: 30 })
  })

  it('stands at the same height whether the sign or its landmark was loaded first', () => {
    const [early, late] = [1, 2].map(() => createLabel(plan('landmark', 0, 'way/204068874'), letters, 0))
    placeSign(early, {})
    for (const sign of [early, late]) placeSign(sign, { topY: 100 })
    expect(early.y).toBe(late.y)
  })
})

describe('the names of the city', () => {
  const item = (name: string, osm_id: number, more = {}) => ({
    ...{ name, osm_id, osm_type: 'way', type: 'museum', category: 'tourism' },
    ...{ center: [-0.1265, 51.5079], tile_metadata: { tile_x: 8186, tile_y: 5448 } },
    ...more,
  })
  const line = (south: number) => [-0.13, -0.12].map((lon) => [lon, 51.5079 - south])
  const museum = Object.keys(cityManager.getLandmarks()).find((key) => key.startsWith('way/')) ?? ''
  const shared = item('Museum', Number(museum.slice(4)))
  const files: Record<string, object> = {
    '14_8186_5448': {
      areas: [item('Soho', 1), item('Little Soho', 2)],
      landmarks: [shared, item('Unknown', 3)],
      streets: [
        item('Park Lane', 4, { coordinates: line(0.001), priority: 'high', type: 'primary' }),
        item('Park Road', 5, { coordinates: line(0.003), priority: 'medium', type: 'tertiary' }),
        item('Side Street', 6, { coordinates: line(0.005), priority: 'low', type: 'residential' }),
      ],
    },
    '14_8187_5448': { areas: [], landmarks: [shared], streets: [] },
  }
  const { x, z } = latLonToWorld(cityManager.getWorldFrame(), { lon: -0.1265, lat: 51.5079 }, { x: 8186, y: 5448 })
  const placeOfMuseum = [x, 0, z] as const
  const tile = (tileKey: string) => ({
    section: { tileKey, heights: null, container: new Group() } as unknown as TileSection,
    turn: async () => true,
  })
  const texts = (labels: StreetLabels) =>
    [...labels.activeLabels.values()].map((list) => list.map((label) => label.text()))

  beforeEach(() => {
    vi.stubGlobal('document', {
      createElement: () => createCanvas(1, 1),
      fonts: { load: async () => [], add() {} },
    })
    vi.stubGlobal('fetch', async (url: string) => {
      const found = Object.entries(files).find(([key]) => url.includes(`places/`) && url.includes(key))
      return found ? Response.json(found[1]) : new Response('', { status: 404 })
    })
  })
  afterEach(() => vi.unstubAllGlobals())

  it('appear once with their tile, and a landmark stays while another tile lists it', async () => {
    const labels = new StreetLabels({ currentCity: 'london', _swoopOffset: 0 })
    const [first, second] = Object.keys(files).map(tile)
    await labels.onTileLoaded(first)
    await labels.onTileLoaded(second)
    expect(texts(labels)).toEqual([['SOHO', 'PARK LANE', expect.any(String)], []])
    expect(labels.loadedAreas.get('14_8186_5448')).toHaveLength(2)

    labels.onTileUnloaded(first.section)
    expect(texts(labels)).toEqual([[expect.any(String)]])
    expect([...labels.loadedLandmarks.values()].flat()).toMatchObject([{ osmRef: museum }])
    labels.onTileUnloaded(second.section)
    expect([...labels.loadedLandmarks.values(), ...labels.activeLabels.values()].flat()).toEqual([])
    labels.dispose()
  })

  it('stand above the houses of another tile, whichever was loaded first', async () => {
    const [home] = Object.keys(files)
    const heights: (number | undefined)[] = []
    for (const isFirst of [true, false]) {
      const labels = new StreetLabels({ currentCity: 'london', _swoopOffset: 0 })
      const neighbour = tile('14_8188_5448')
      const house = new Mesh(new BoxGeometry(1e5, 1000, 1e5))
      house.userData.cityMaterialType = 'building'
      neighbour.section.container.add(house)
      neighbour.section.container.position.set(...placeOfMuseum)
      neighbour.section.container.updateMatrixWorld()
      for (const each of isFirst ? [neighbour, tile(home)] : [tile(home), neighbour]) await labels.onTileLoaded(each)
      heights.push(labels.activeLabels.get(home)?.find(({ kind }) => kind === 'landmark')?.y)
      labels.dispose()
    }
    expect(heights).toEqual(Array(2).fill(500 + 24 + SIGN_HEIGHT / 2))
  })

  it('are all on the graphics card, also after their texture has grown or the context was lost', () => {
    const atlas = new TextAtlas(8)
    let card = { texture: atlas.uniform.value, data: new Uint8Array() }
    /** Uploads the texture as three.js does: only marked layers, if there are any. Returns whether it is complete. */
    const upload = () => {
      const { value: texture } = atlas.uniform
      const { depth } = texture.image
      const data = texture.image.data as Uint8Array
      if (card.texture !== texture || !card.data.length) card = { texture, data: new Uint8Array(data.length) }
      const layer = data.length / depth
      for (const i of texture.layerUpdates.size ? texture.layerUpdates : Array(depth).keys())
        card.data.set(data.subarray(i * layer, (i + 1) * layer), i * layer)
      texture.clearLayerUpdates()
      return Buffer.compare(card.data, data) === 0
    }
    const write = () => atlas.write('Park Lane', { weight: 700, spacing: 0 })
    for (let count = 1; count <= 20; count++) {
      write()
      expect(upload(), `${count} names`).toBe(true)
    }
    card.data = new Uint8Array()
    write()
    atlas.uploadAll()
    write()
    expect(upload()).toBe(true)
  })

  it('don’t hold the depth texture while area names are drawn over everything', () => {
    const labels = new StreetLabels({ currentCity: 'london', _swoopOffset: 0 })
    labels.names.areaUniforms.tSceneDepth.value = new Texture() // left over from the last frame
    labels.setAreaLabelOcclusionEnabled(false)
    expect(labels.names.areaUniforms.tSceneDepth.value).toBeNull()
    labels.dispose()
  })

  it('are reported once: an area when the bird reaches it, a landmark until a listener accepts it', async () => {
    const labels = new StreetLabels({ currentCity: 'london', _swoopOffset: 0 })
    await labels.onTileLoaded(tile('14_8186_5448'))
    const [{ worldPosition }] = labels.loadedLandmarks.get('14_8186_5448') ?? []
    const onArea = vi.fn()
    const onLandmark = vi.fn<() => boolean | undefined>(() => false)
    labels.onAreaChange(onArea)
    labels.onLandmarkDiscovered(onLandmark)
    const fly = (x: number) => {
      labels.checkPlayerArea({ x, z: worldPosition.z })
      labels.checkPlayerLandmarks({ x, z: worldPosition.z })
    }
    fly(worldPosition.x + 501)
    expect(onArea).not.toHaveBeenCalled()
    fly(worldPosition.x + 299)
    expect(onArea).toHaveBeenCalledOnce()
    onLandmark.mockReturnValue(undefined)
    for (const away of [299, 299, 9000, 299]) fly(worldPosition.x + away)
    expect(onArea).toHaveBeenCalledOnce()
    expect(onLandmark).toHaveBeenCalledTimes(2)
    expect([...labels.discoveredLandmarkNames]).toEqual([museum])
    labels.dispose()
  })
})
