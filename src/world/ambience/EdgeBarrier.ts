import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Mesh,
  type Scene,
  type ShaderMaterial,
  type Vector3,
} from 'three'
import type { WorldBounds } from '@/core/GridCoverage'
import { addToScene, airMaterial, removeFromScene } from './air'
import fragmentShader from './edge.frag.glsl?raw'
import vertexShader from './edge.vert.glsl?raw'

const INSET = 10 // m inside the bounds
const BOTTOM = -304 // on the ground
const TOP = 960
const CELL = 8 // m
const MAX_VISIBILITY = 800 // m
const PULSE_SPEED = Math.PI / 4 // radians per second

/**
 * Marks the edge of the world with a glowing grid on four walls. The grid is visible only near the camera, and its
 * brightness pulses.
 */
export class EdgeBarrier {
  readonly mesh: Mesh<BufferGeometry, ShaderMaterial>
  #isEnabled = true
  #time = 0

  constructor(
    scene: Scene,
    readonly bounds: WorldBounds,
  ) {
    const uniforms = { opacity: { value: 0 }, maxVisibility: { value: MAX_VISIBILITY } }
    const light = airMaterial({ uniforms, vertexShader, fragmentShader, blending: AdditiveBlending })
    this.mesh = addToScene(scene, new Mesh(createWalls(bounds), light))
    this.mesh.visible = false
  }

  setEnabled(on: boolean): void {
    this.#isEnabled = on
    if (!on) this.mesh.visible = false
  }

  /** Updates the grid for the position of the camera. `lift`: how far a dive has raised the city, in metres. */
  update({ x, z }: Vector3, dt: number, lift: number): void {
    this.#time += dt
    const { min_x, max_x, min_z, max_z } = this.bounds
    const edge = Math.min(Math.abs(x - min_x), Math.abs(x - max_x), Math.abs(z - min_z), Math.abs(z - max_z))
    this.mesh.visible = this.#isEnabled && edge < MAX_VISIBILITY
    this.mesh.position.y = lift
    this.mesh.material.uniforms.opacity.value = 0.4 * (0.7 + 0.3 * Math.sin(this.#time * PULSE_SPEED))
  }

  dispose(): void {
    removeFromScene(this.mesh)
  }
}

/**
 * Creates one vertical rectangle for each side of the world. The attribute `cells` holds grid coordinates; every wall
 * has a whole number of cells.
 */
function createWalls({ min_x, max_x, min_z, max_z }: WorldBounds): BufferGeometry {
  const [west, east, north, south] = [min_x + INSET, max_x - INSET, min_z + INSET, max_z - INSET]
  const walls = [
    [min_x, south, max_x, south],
    [min_x, north, max_x, north],
    [east, min_z, east, max_z],
    [west, min_z, west, max_z],
  ]
  const places: number[] = []
  const cells: number[] = []
  const index: number[] = []
  for (const [x1, z1, x2, z2] of walls) {
    const i = places.length / 3
    index.push(i, i + 1, i + 2, i + 2, i + 1, i + 3)
    const across = Math.max(1, Math.round(Math.hypot(x2 - x1, z2 - z1) / CELL))
    for (const y of [BOTTOM, TOP]) {
      places.push(x1, y, z1, x2, y, z2)
      cells.push(0, y / CELL, across, y / CELL)
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(Float32Array.from(places), 3))
    .setAttribute('cells', new BufferAttribute(Float32Array.from(cells), 2))
    .setIndex(index)
}
