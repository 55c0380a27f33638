/*
 * Checks the map of each tile against the plan itself. It draws one tile at a time on a context
 * that records points instead of painting, then looks there for the streets and parks that cross
 * the tile. A line counts as drawn only if its whole text matches, so it must be passed on
 * unclipped, with the same points in the same order.
 */
import { expect, test } from 'vitest'
import { clipPolylineToRect, meets, type Polyline, polygonBounds } from '../geometry2d'
import { ProceduralCityPlan } from '../ProceduralCityPlan'
import { drawPreviewRegion, type MapContext } from './drawMaps'

/**
 * Has to give the same format as `lineTo` below, down to the trailing space, or nothing matches.
 */
const write = (line: Polyline) => line.map(({ x, z }) => `${x},${z} `).join('')

/** A canvas context that records the lines and outlines drawn on it. */
function recordingContext() {
  const drawn = new Set<string>()
  let line = ''
  const note = () => drawn.add(line)
  const context = {
    fillRect() {},
    beginPath() {
      line = ''
    },
    lineTo(x: number, z: number) {
      line += `${x},${z} `
    },
    stroke: note,
    fill: note,
  }
  return { drawn, context: context as unknown as MapContext }
}

test('the map of a tile shows every street and park in it, even where a cell is larger than the tile', () => {
  const plan = new ProceduralCityPlan(7)
  const { tilesX, tilesY, tileSize, worldW, worldH } = plan
  const { streets, parks } = plan.getPreviewFeatures(-2000, -2000, worldW + 2000, worldH + 2000)
  const lines = [...streets.map(({ points }) => points), ...parks]
  const city = lines.map((line) => ({ line, bounds: polygonBounds(line), text: write(line) }))
  const lacking: string[] = []
  for (let gx = 0; gx < tilesX; gx++) {
    for (let gz = 0; gz < tilesY; gz++) {
      const tile = { minX: gx * tileSize, minZ: gz * tileSize, maxX: (gx + 1) * tileSize, maxZ: (gz + 1) * tileSize }
      const { context, drawn } = recordingContext()
      drawPreviewRegion(context, plan, tile.minX, tile.minZ, tile.maxX, tile.maxZ, 3)
      // A bounding box can touch the tile while the line passes it by, so the clipping decides
      // last.
      const lacks = city.some(
        ({ line, bounds, text }) => meets(bounds, tile) && !drawn.has(text) && clipPolylineToRect(line, tile).length,
      )
      if (lacks) lacking.push(`${gx},${gz}`)
    }
  }
  expect(lacking).toEqual([])
})
