/*
 * Shows the plan of a generated city on a canvas, tile by tile. The address decides the seed and
 * whether one tile or all are drawn, and a click loads the page again with another address.
 */
import { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import { drawLandmarks, drawTile } from './drawPlan'

/*
 * plan.html?seed=7 draws the whole city, plan.html?seed=7&tile=3,4 one tile of it. A click changes between the two.
 */
const query = new URLSearchParams(location.search)
/**
 * A random seed is passed on in the address by a click, so the same city appears after it.
 */
const seed = Number(query.get('seed') ?? Math.floor(Math.random() * 2 ** 32))
const tile = query.get('tile')?.split(',').map(Number)

const plan = new ProceduralCityPlan(seed)
const [firstX, firstZ, across, down] = tile ? [tile[0], tile[1], 1, 1] : [0, 0, plan.tilesX, plan.tilesY]
/**
 * One tile gets 1400 pixels, 10 in a row 140 each. For 20 it would be 70, so the minimum of 110
 * applies and the canvas grows to 2200.
 */
const pixelsPerTile = Math.min(1400, Math.max(110, Math.floor(1400 / Math.max(across, down))))
const scale = pixelsPerTile / plan.tileSize

const canvas = find('canvas')
canvas.width = across * pixelsPerTile
canvas.height = down * pixelsPerTile
canvas.onclick = ({ offsetX, offsetY }) => {
  const clicked = `${Math.floor(offsetX / pixelsPerTile)},${Math.floor(offsetY / pixelsPerTile)}`
  location.search = tile ? `?seed=${seed}` : `?seed=${seed}&tile=${clicked}`
}
find('input').value = String(seed)

const context = canvas.getContext('2d')
if (context) {
  context.scale(scale, scale)
  // Moves the first tile's corner to the canvas's corner.
  context.translate(-firstX * plan.tileSize, -firstZ * plan.tileSize)
  await drawCity(context)
}

async function drawCity(context: CanvasRenderingContext2D): Promise<void> {
  const about = `${plan.tilesX} × ${plan.tilesY} tiles, ${plan.ground.coast.mode === 'coast' ? 'on a coast' : 'inland'}`
  const tiles = across * down
  for (let i = 0; i < tiles; i++) {
    // Row by row: with 3 across, tile 7 is in column 1 of row 2.
    const gx = firstX + (i % across)
    const gz = firstZ + Math.floor(i / across)
    find('output').value = `${about}: ${i + 1} of ${tiles}`
    // Lets the browser show the progress before the next tile keeps it busy.
    await new Promise(requestAnimationFrame)
    drawTile(context, plan, gx, gz)
  }
  drawLandmarks(context, plan, 1 / scale)
  find('output').value = about
}

function find<Name extends keyof HTMLElementTagNameMap>(name: Name): HTMLElementTagNameMap[Name] {
  const element = document.querySelector(name)
  if (!element) throw new Error(`plan.html has no <${name}>`)
  return element
}
