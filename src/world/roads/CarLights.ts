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
  Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { worldEdgeUniforms } from '@/render/city/surface'
import fragmentShader from './carLight.frag.glsl?raw'
import vertexShader from './carLight.vert.glsl?raw'

/** A car that drives straight on with constant speed. */
export interface Driving {
  x: number
  y: number
  z: number
  /** Direction in which the road leads on, with the length 1. */
  dx: number
  dz: number
  /** 1 towards the road's end, -1 towards its start. */
  direction: number
  /** Metres per second. */
  speed: number
  /** Position along the road, 0 to 1, and how much it changes per second. */
  t: number
  readonly tPerSecond: number
  /** Brightness of the lights, 0 to 1, and how much it changes per second. */
  glow: number
  readonly glowPerSecond: number
}

/** Numbers per car, for the shader attributes `place`, `heading` and `fade`. */
const STRIDE = 11

/** Vertices of the two lights of a car: x and y of four corners each, and the side of the car. */
const CORNERS = [-1, 1].flatMap((side) => [-0.5, -0.5, side, 0.5, -0.5, side, 0.5, 0.5, side, -0.5, 0.5, side])
const TRIANGLES = [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]

/**
 * Draws the lights of all cars, white at the front and red at the back. Cars have no other geometry. The shader moves
 * them, so that only those have to be updated that reach a bend.
 */
export class CarLights {
  readonly container = new Group()
  readonly #disposables = new Belongings()
  readonly uniforms = {
    /** Time to which the cars have driven, in seconds. `set` stores it as the car's start. */
    time: { value: 0 },
    eye: { value: new Vector3() },
    /** Cars farther away from `eye` are not drawn, in metres. */
    cullDistance: { value: 0 },
    ...worldEdgeUniforms(),
    /** Share of a road at either end over which lights grow and shrink. */
    fadeStartDistance: { value: 0 },
    /** Width of a headlight in metres. */
    lightSize: { value: 0 },
  }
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

  constructor(readonly most: number) {
    this.#cars = new InstancedInterleavedBuffer(new Float32Array(STRIDE * most), STRIDE).setUsage(DynamicDrawUsage)
    this.#geometry
      .setIndex(TRIANGLES)
      .setAttribute('position', new BufferAttribute(new Float32Array(CORNERS), 3))
      .setAttribute('place', new InterleavedBufferAttribute(this.#cars, 4, 0))
      .setAttribute('heading', new InterleavedBufferAttribute(this.#cars, 4, 4))
      .setAttribute('fade', new InterleavedBufferAttribute(this.#cars, 3, 8))
    for (const material of [this.headlightMaterial, this.taillightMaterial]) {
      const mesh = new Mesh(this.#geometry, material)
      mesh.frustumCulled = false
      mesh.renderOrder = 100
      this.container.add(mesh)
    }
    this.show(0)
  }

  /** Number of cars. */
  get count(): number {
    return this.#geometry.instanceCount
  }

  /** Lets a car drive on from now. `index`: its number, from 0. Cars beyond `most` are not drawn. */
  set(index: number, car: Driving): void {
    const { array } = this.#cars
    const at = STRIDE * index
    array[at] = car.x
    array[at + 1] = car.y
    array[at + 2] = car.z
    array[at + 3] = this.uniforms.time.value
    array[at + 4] = car.dx * car.direction
    array[at + 5] = car.dz * car.direction
    array[at + 6] = car.speed
    array[at + 7] = car.tPerSecond
    array[at + 8] = car.t
    array[at + 9] = car.glow
    array[at + 10] = car.glowPerSecond
  }

  /** Shows the cars that were `set`, of which there are `cars`. */
  show(cars: number): void {
    const count = Math.min(cars, this.most)
    this.container.visible = count > 0
    this.#geometry.instanceCount = count
    this.#cars.clearUpdateRanges()
    this.#cars.addUpdateRange(0, STRIDE * count)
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
        uniforms: { ...uniforms, ...this.uniforms },
        transparent: true,
        blending,
        depthWrite: false,
        side: DoubleSide,
      }),
    )
  }
}
