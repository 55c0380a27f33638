/** Adds `roundRect` to canvases where the browser lacks it. All corners then have the same radius. */
export function provideRoundRect(): void {
  const path = globalThis.CanvasRenderingContext2D?.prototype
  if (path) path.roundRect ??= roundRect
}

type Radii = Parameters<CanvasPath['roundRect']>[4]

export function roundRect(this: CanvasPath, x: number, y: number, width: number, height: number, radii?: Radii): void {
  const radius = Number(Array.isArray(radii) ? radii[0] : radii) || 0
  const right = x + width
  const bottom = y + height
  this.moveTo(x + radius, y)
  this.arcTo(right, y, right, bottom, radius)
  this.arcTo(right, bottom, x, bottom, radius)
  this.arcTo(x, bottom, x, y, radius)
  this.arcTo(x, y, right, y, radius)
  this.closePath()
}
