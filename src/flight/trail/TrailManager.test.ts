/*
 * Tests the trails through TrailManager, and the curve of a TrailTube by itself. `fly` moves a
 * fake clock, updates the trail and then the bird, so the points follow from the number of updates
 * and the step. Gaps have random lengths, so the test for them checks ranges instead of exact
 * counts.
 */
import { CatmullRomCurve3, Object3D, Scene, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { TrailManager } from './TrailManager'
import { TrailTube } from './TrailTube'

const flying = { getInputState: () => ({ movingBackward: false }) }
const braking = { getInputState: () => ({ movingBackward: true }) }

function startTrail() {
  const trail = new TrailManager(new Scene(), 50)
  trail.createPlayerTrail()
  const { playerTrail, leftWingTrail } = trail
  if (!playerTrail || !leftWingTrail) throw new Error('no trail')
  const bird = new Object3D()
  const fly = (updates: number, step = 1) => {
    for (let i = 0; i < updates; i++) {
      // The clock has to move for gaps to begin or end. A step of 33 ms stays under the 0.1 s that
      // one update may add, so all of it counts.
      vi.advanceTimersByTime(33)
      trail.updatePlayerTrail(bird, flying)
      // Moving after the update puts the first point at the bird's starting place, shifted only by
      // the trail's offset.
      bird.position.z += step
    }
  }
  return { trail, playerTrail, leftWingTrail, bird, fly }
}

describe('the trail', () => {
  beforeEach(() => {
    // Only `performance` is faked, as the trail takes its time from there; other timers stay real.
    vi.useFakeTimers({ toFake: ['performance'] })
  })
  afterEach(() => vi.useRealTimers())

  it('starts as soon as the bird has moved, below and behind it', () => {
    const { playerTrail, fly } = startTrail()
    fly(3, 0.3)
    // Points need a spacing of 0.66. At 0.3 per update the second one comes with the fourth
    // update, at 0.9, so three updates leave a single point, too few to show.
    expect(playerTrail.visible).toBe(false)
    fly(2, 0.3)
    expect(playerTrail.visible).toBe(true)
    // Two points make one section: 3 sides of two triangles, or 18 indices.
    expect(playerTrail.geometry.drawRange.count).toBe(18)
    expect(playerTrail.points[0]).toEqual(new Vector3(0, -3, -8))
  })

  it('keeps 50 points, and loses them from the far end while the bird brakes', () => {
    const { trail, playerTrail, bird, fly } = startTrail()
    fly(60)
    // Sixty updates place points at z from -8 to 51, of which the newest 50 start at 2.
    expect(playerTrail.points.map(({ z }) => z)).toEqual(Array.from({ length: 50 }, (_, i) => i + 2))
    // Each braking update drops one point, so 49 of them leave one, and the tube is hidden.
    for (let i = 0; i < 49; i++) trail.updatePlayerTrail(bird, braking)
    expect(playerTrail.points).toHaveLength(1)
    expect(playerTrail.visible).toBe(false)
  })

  it('is a round tube through its points that fades towards the bird', () => {
    const { playerTrail, bird, fly } = startTrail()
    bird.rotation.y = 0.6
    fly(20)
    const { position, color } = playerTrail.geometry.attributes
    for (const ring of [0, 7, 19]) {
      // A ring of 3 sides has 4 vertices.
      for (let side = 0; side < 4; side++) {
        const vertex = new Vector3().fromBufferAttribute(position, ring * 4 + side)
        // The offset of 8 behind turns with the bird's yaw, while the bird itself still moves
        // along z by 1 per ring.
        const centre = new Vector3(-8 * Math.sin(0.6), -3, ring - 8 * Math.cos(0.6))
        expect(vertex.distanceTo(centre)).toBeCloseTo(0.075, 3)
        expect(color.getW(ring * 4 + side)).toBeCloseTo(1 - ring / 19)
      }
    }
  })

  it('follows a smooth curve through the positions of the bird', () => {
    const tube = new TrailTube(9, 3, 1)
    for (let i = 0; i < 9; i++) tube.addPoint(new Vector3(5 * Math.cos(i), i, 5 * Math.sin(i)), false) // evenly spaced
    // A radius of 0 collapses each ring onto its centre, so one vertex per ring is enough to read
    // the curve.
    tube.refill(0, 3)
    const curve = new CatmullRomCurve3(tube.points)
    for (let ring = 0; ring < 9; ring++) {
      const centre = new Vector3().fromBufferAttribute(tube.geometry.attributes.position, 4 * ring)
      // Nine points span eight segments, so ring / 8 falls on the point of that number.
      expect(centre.distanceTo(curve.getPoint(ring / 8))).toBeLessThan(1e-3)
    }
  })

  it('has a gap every few seconds', () => {
    const { playerTrail, fly } = startTrail()
    let gaps = 0
    let [wasGap, points] = [false, 0]
    // 1800 updates of 33 ms are about 59 s of flight.
    for (let update = 0; update < 1800; update++) {
      fly(1)
      const isGap = playerTrail.gaps.at(-1) ?? false
      // Counts only the change into a gap, so a gap of several points counts once.
      if (isGap && !wasGap) gaps++
      if (isGap) points++
      wasGap = isGap
    }
    expect(gaps).toBeGreaterThanOrEqual(11)
    expect(gaps).toBeLessThanOrEqual(23)
    expect(points / gaps).toBeGreaterThan(3)
    // As each update adds a point, 3 to 9 points mean gaps of about 0.1 to 0.3 s on average.
    expect(points / gaps).toBeLessThan(9)
  })

  it('streams from the wings in a tailwind only', () => {
    const { trail, leftWingTrail, fly } = startTrail()
    fly(10)
    expect(leftWingTrail.visible).toBe(false)
    trail.setWindBoost(30, 30)
    // The boost closes 8% of its distance per update; after 100 updates about 0.0002 of it is
    // left, within the tolerance below.
    fly(100)
    expect(leftWingTrail.visible).toBe(true)
    expect(leftWingTrail.material.opacity).toBeCloseTo(0.5, 3)
    // A headwind counts as no boost, so the opacity sinks below 0.01 and the wing trails are
    // hidden.
    trail.setWindBoost(-18, 30)
    fly(100)
    expect(leftWingTrail.visible).toBe(false)
  })

  it('keeps its settings within bounds, and can get more sides while it is shown', () => {
    const { trail, playerTrail, fly } = startTrail()
    expect(trail.getGeometrySettings()).toEqual({
      radialSegments: 3,
      radiusScale: 0.3,
      wingRadiusRatio: 1,
      minPointSpacing: 0.66,
    })
    // 2.4 sides round to 2 and are then raised to 3, the fewest allowed; the other values end at
    // their nearest bound.
    trail.setGeometrySettings({ radialSegments: 2.4, radiusScale: 5, wingRadiusRatio: 0.1, minPointSpacing: -1 })
    expect(trail.getGeometrySettings()).toEqual({
      radialSegments: 3,
      radiusScale: 2,
      wingRadiusRatio: 0.2,
      minPointSpacing: 0,
    })
    // NaN is ignored, so the squared spacing applies instead: 0.25 gives 0.5.
    trail.setGeometrySettings({ radialSegments: 8, minPointSpacing: Number.NaN, minPointSpacingSq: 0.25 })
    expect(trail.getGeometrySettings()).toMatchObject({ radialSegments: 8, minPointSpacing: 0.5 })
    fly(60)
    // 50 points make 49 sections of 8 sides with 6 indices each, although the tube was created
    // with 3 sides.
    expect(playerTrail.geometry.drawRange.count).toBe(49 * 8 * 6)
  })
})
