import {
  AdditiveBlending,
  type Blending,
  BufferAttribute,
  DoubleSide,
  DynamicDrawUsage,
  Group,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  NormalBlending,
  ShaderMaterial,
} from 'three'
import { Belongings } from '@/core/Belongings'
import fragmentShader from './carLight.frag.glsl?raw'
import vertexShader from './carLight.vert.glsl?raw'

/** Numbers per car: x, y, z, size of its lights, x and z of its direction, and speed. */
const STRIDE = 7

/** Vertices of the two lights of a car: x and y of four corners each, and the side of the car. */
const CORNERS = [-1, 1].flatMap((side) => [-0.5, -0.5, side, 0.5, -0.5, side, 0.5, 0.5, side, -0.5, 0.5, side])
const TRIANGLES = [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]

/** Draws the lights of all cars, white at the front and red at the back. Cars have no other geometry. */
export class CarLights {
  readonly container = new Group()
  readonly #disposables = new Belongings()
  readonly #lightSize = { value: 0 }
  /** Seconds since `show`. The shader moves all cars straight on for this time. */
  readonly sinceStep = { value: 0 }
  readonly headlightMaterial = this.#glow(AdditiveBlending, {
    glowColor: [1, 0.95, 0.85],
    glowIntensity: 2,
    glowFalloff: 1.5,
    ahead: 2,
    size: 1,
  })
  /** Taillights are not added to the picture but cover it, since red that is added to bright mist turns white. */
  readonly taillightMaterial = this.#glow(NormalBlending, {
    glowColor: [1, 0.15, 0.05],
    glowIntensity: 1.8,
    glowFalloff: 1.3,
    ahead: -2,
    size: 0.7,
  })
  readonly #cars: InstancedInterleavedBuffer
  readonly #geometry = this.#disposables.keep(new InstancedBufferGeometry())
  #count = 0

  constructor(readonly most: number) {
    this.#cars = new InstancedInterleavedBuffer(new Float32Array(STRIDE * most), STRIDE).setUsage(DynamicDrawUsage)
    this.#geometry
      .setIndex(TRIANGLES)
      .setAttribute('position', new BufferAttribute(new Float32Array(CORNERS), 3))
      .setAttribute('place', new InterleavedBufferAttribute(this.#cars, 4, 0))
      .setAttribute('heading', new InterleavedBufferAttribute(this.#cars, 3, 4))
    for (const material of [this.headlightMaterial, this.taillightMaterial]) {
      const mesh = new Mesh(this.#geometry, material)
      mesh.frustumCulled = false
      mesh.renderOrder = 100
      this.container.add(mesh)
    }
  }

  get count(): number {
    return this.#count
  }

  clear(): void {
    this.#count = 0
  }

  /**
   * Adds a car. (`dx`, `dz`) is its direction. `size`: share of the full size of its lights. `speed`: metres per
   * second.
   */
  add(x: number, y: number, z: number, dx: number, dz: number, size: number, speed: number): void {
    if (this.#count === this.most) return
    const { array } = this.#cars
    const at = STRIDE * this.#count++
    array[at] = x
    array[at + 1] = y
    array[at + 2] = z
    array[at + 3] = size
    array[at + 4] = dx
    array[at + 5] = dz
    array[at + 6] = speed
  }

  /** Shows the cars that were added since `clear`. `lightSize`: width of a headlight at full size, in metres. */
  show(lightSize: number): void {
    this.#lightSize.value = lightSize
    this.sinceStep.value = 0
    this.container.visible = this.#count > 0
    this.#geometry.instanceCount = this.#count
    this.#cars.clearUpdateRanges()
    this.#cars.addUpdateRange(0, STRIDE * this.#count)
    this.#cars.needsUpdate = true
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#disposables.dispose()
  }

  #glow(blending: Blending, look: Record<string, number | number[]>): ShaderMaterial {
    const uniforms = Object.fromEntries(Object.entries(look).map(([name, value]) => [name, { value }]))
    return this.#disposables.keep(
      new ShaderMaterial({
        vertexShader,
        fragmentShader,
        uniforms: { ...uniforms, lightSize: this.#lightSize, sinceStep: this.sinceStep },
        transparent: true,
        blending,
        depthWrite: false,
        side: DoubleSide,
      }),
    )
  }
}
