import {
  AmbientLight,
  AnimationMixer,
  Box3,
  Color,
  DirectionalLight,
  MeshStandardMaterial,
  type Object3D,
  OrthographicCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { Belongings } from '@/core/Belongings'
import { isMesh } from '@/core/threeKinds'
import { readModel } from '@/render/models'
import type { PigeonScreenPose } from './screenPose'

const MODEL = './models/new_pigeon/skinny-test-2.glb'
/** How fast the bird follows its target, per second. */
const FOLLOW_SPEED = 12
/** Angle in radians at which the bird's back can be seen, as in flight. */
const TILT = 0.6
const LONGEST_STEP = 0.033

/** Draws a pigeon of one colour on a transparent canvas over the whole window. A unit of its scene is a CSS pixel. */
export class ScreenBird {
  readonly tint: Color
  readonly #disposables = new Belongings()
  readonly #scene = new Scene()
  readonly #camera = new OrthographicCamera()
  readonly #renderer: WebGLRenderer
  readonly #plumage = this.#disposables.keep(new MeshStandardMaterial({ roughness: 1, metalness: 0 }))
  #model: Object3D | null = null
  /** Longest side of the model, in its own units. */
  #modelSize = 1
  #mixer: AnimationMixer | null = null
  /** Pose in which the bird is drawn. It follows `target`, except in opacity, and is null while the bird is hidden. */
  #pose: PigeonScreenPose | null = null
  #request = 0
  #lastTime = 0

  constructor(
    readonly layer: HTMLElement,
    readonly target: Readonly<PigeonScreenPose>,
    tint: number,
  ) {
    this.tint = new Color(tint)
    this.#plumage.color.copy(this.tint)
    this.#renderer = new WebGLRenderer({ antialias: true, alpha: true })
    this.#disposables.onDispose(() => {
      this.#renderer.domElement.remove()
      this.#renderer.dispose()
      this.#renderer.forceContextLoss() // browsers allow few contexts, and free them late
    })
    layer.append(this.#renderer.domElement)
    this.#camera.position.z = 600
    this.#fit()
    addEventListener('resize', () => this.#fit(), { signal: this.#disposables.signal })
    this.#scene.add(
      new AmbientLight('white', 1.9),
      lightFrom(120, 180, 260, 'white', 2.6),
      lightFrom(-160, -40, 180, '#fff2dd', 1.1),
    )
    this.#request = requestAnimationFrame(this.#draw)
    this.#disposables.onDispose(() => cancelAnimationFrame(this.#request))
  }

  /**
   * Loads the model and resolves with its longest side, in its own units. Null if the bird was disposed of meanwhile.
   */
  async load(): Promise<number | null> {
    const { signal } = this.#disposables
    const bird = await readModel(MODEL)
    if (signal.aborted) return null
    this.#show(bird)
    return this.#modelSize
  }

  #show({ scene, animations }: GLTF): void {
    scene.traverse((part) => {
      if (!isMesh(part)) return
      part.material = this.#plumage
      part.frustumCulled = false // the moving wings reach out of the model's bounding sphere
      this.#disposables.keep(part.geometry)
    })
    const { x, y, z } = new Box3().setFromObject(scene).getSize(new Vector3())
    this.#modelSize = Math.max(x, y, z) || 1
    this.#scene.add(scene)
    this.#model = scene
    if (animations.length === 0) return
    const mixer = new AnimationMixer(scene)
    mixer.clipAction(animations[0]).play()
    this.#disposables.onDispose(() => mixer.stopAllAction())
    this.#mixer = mixer
  }

  readonly #draw = (time: number): void => {
    this.#request = requestAnimationFrame(this.#draw)
    const dt = this.#lastTime ? Math.min(LONGEST_STEP, (time - this.#lastTime) / 1000) : 0.016
    this.#lastTime = time
    this.#mixer?.update(dt)
    if (!this.#model) return
    const { opacity } = this.target
    this.layer.style.opacity = String(opacity)
    if (opacity <= 0.01) {
      this.#pose = null // makes the bird reappear right at its target
      return
    }
    const pose = this.#follow(1 - Math.exp(-FOLLOW_SPEED * dt))
    const { position, rotation, scale } = this.#model
    position.set(pose.x - innerWidth / 2, innerHeight / 2 - pose.y, 0)
    rotation.set(pose.pitch + TILT, Math.PI - 0.28 * pose.bank, pose.bank)
    scale.setScalar(pose.sizePx / this.#modelSize)
    this.#renderer.render(this.#scene, this.#camera)
  }

  #follow(share: number): PigeonScreenPose {
    const { target } = this
    this.#plumage.color.lerp(this.tint, share)
    this.#pose ??= { ...target }
    const pose = this.#pose
    pose.x += (target.x - pose.x) * share
    pose.y += (target.y - pose.y) * share
    pose.sizePx += (target.sizePx - pose.sizePx) * share
    pose.bank += (target.bank - pose.bank) * share
    pose.pitch += (target.pitch - pose.pitch) * share
    return pose
  }

  #fit(): void {
    Object.assign(this.#camera, {
      left: -innerWidth / 2,
      right: innerWidth / 2,
      top: innerHeight / 2,
      bottom: -innerHeight / 2,
    })
    this.#camera.updateProjectionMatrix()
    this.#renderer.setPixelRatio(Math.min(devicePixelRatio || 1, 1.5))
    this.#renderer.setSize(innerWidth, innerHeight)
  }

  dispose(): void {
    this.#disposables.dispose()
  }
}

function lightFrom(x: number, y: number, z: number, color: string, intensity: number): DirectionalLight {
  const light = new DirectionalLight(color, intensity)
  light.position.set(x, y, z)
  return light
}
