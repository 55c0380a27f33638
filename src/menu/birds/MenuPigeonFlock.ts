import {
  type BufferGeometry,
  Color,
  ConeGeometry,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  ShaderMaterial,
  Vector3,
  type Vector3Tuple,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { mulberry32, type Random } from '@/core/prng'
import '@/render/pigeons/wingStroke'
import type { Scenery } from '../scenery'
import fragmentShader from './bird.frag.glsl?raw'
import vertexShader from './bird.vert.glsl?raw'
import { type Bounds, type FlightOfBird, startFlight, steer } from './steer'

/** Settings of a flock. Lengths are units of the scene, speeds are per second. */
export interface FlockOptions {
  /** The same number gives the same flock. Without one every flock is different. */
  seed?: number
  pigeonCount: number
  scale: number
  /** Two opposite corners of the box in which the birds fly. */
  space: readonly [min: Readonly<Vector3Tuple>, max: Readonly<Vector3Tuple>]
  speedRange: { min: number; max: number }
}

interface Bird extends FlightOfBird {
  readonly mesh: Mesh
}

const LONGEST_STEP = 0.1

/** A few birds that fly about in a box, each to random points of its own. */
export class MenuPigeonFlock implements Scenery {
  readonly object = new Group()
  readonly pigeons: readonly Bird[]
  readonly #random: Random
  readonly #bounds: Bounds
  readonly #time = { value: 0 }
  readonly #disposables = new Belongings()

  /** Without a model the birds are cones. The caller disposes of the model, since flocks may share it. */
  constructor(model: BufferGeometry | null, { seed, pigeonCount, scale, speedRange, space }: FlockOptions) {
    this.#random = seed === undefined ? Math.random : mulberry32(seed)
    this.#bounds = { min: new Vector3(...space[0]), max: new Vector3(...space[1]) }

    const cone = model
      ? null
      : this.#disposables.keep(new ConeGeometry(0.5, 2, 4).rotateX(Math.PI / 2).scale(10, 10, 10))
    const grey = cone && this.#disposables.keep(new MeshBasicMaterial({ color: 0x444444 }))
    this.pigeons = Array.from({ length: pigeonCount }, () => {
      const flight = startFlight(this.#bounds, speedRange, this.#random)
      return this.#add(flight, new Mesh(model ?? (cone as ConeGeometry), grey ?? this.#createPlumage()), scale)
    })
    this.update(0, 0)
  }

  update(_time: number, dt: number): void {
    const step = Math.min(dt, LONGEST_STEP)
    this.#time.value += step
    const time = this.#time.value
    for (const bird of this.pigeons) {
      steer(bird, this.#bounds, step, this.#random)
      const phase = time * bird.wobbleSpeed + bird.wobbleOffset
      bird.mesh.rotation.set(
        bird.pitch + 0.01 * Math.sin(phase - 0.3 * time * bird.wobbleSpeed + 1.5),
        bird.heading,
        bird.bank + 0.02 * Math.sin(phase),
      )
    }
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #add(flight: FlightOfBird, mesh: Mesh, scale: number): Bird {
    mesh.scale.setScalar(scale)
    mesh.renderOrder = 1
    mesh.frustumCulled = false // the shader moves the wings beyond the bounds of the model
    this.object.add(mesh)
    return { ...flight, position: mesh.position.copy(flight.position), mesh }
  }

  /** Material of a bird, which beats its wings a little differently from the others. */
  #createPlumage(): Material {
    const random = this.#random
    const turn = () => random() * 2 * Math.PI
    const uniforms = {
      ...STROKE,
      time: this.#time,
      timeOffset: { value: turn() },
      flapSpeed: { value: 14 + random() * 6 },
      flapAmount: { value: 0.6 + random() * 0.25 },
      wingAsymmetry: { value: 0.92 + 0.08 * random() },
      glideFactor: { value: random() < 0.4 ? 0.3 + 0.5 * random() : 0 },
      glideOffset: { value: turn() },
    }
    return this.#disposables.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader, side: DoubleSide }))
  }
}

/** Uniforms that are the same for all birds. Lengths are units of the model. */
const STROKE = {
  wingThreshold: { value: 0.04 },
  pivotOffset: { value: 0.04 },
  flapDirection: { value: 1 },
  downstrokeSharpness: { value: 1.45 },
  upstrokeSharpness: { value: 0.9 },
  secondaryBendAmount: { value: 0 },
  upstrokeAmplitude: { value: 1.65 },
  downstrokeAmplitude: { value: 1.2 },
  flickIntensity: { value: 0.3 },
  apexFlickIntensity: { value: 0.07 },
  tipAmplitudeBoost: { value: 0.25 },
  wingTMultiplier: { value: 8 },
  waveDelayMultiplier: { value: 0.8 },
  sweepIntensity: { value: 0.015 },
  twistIntensity: { value: 0.02 },
  tailSpeedFactor: { value: 0.5 },
  baseColor: { value: new Color(0.08, 0.08, 0.1) },
  highlightColor: { value: new Color(0.2, 0.25, 0.35) },
  highlightIntensity: { value: 0.3 },
}
