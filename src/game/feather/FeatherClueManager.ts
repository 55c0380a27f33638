import {
  CanvasTexture,
  DoubleSide,
  Group,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Scene,
  Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { mix } from '@/core/maths'
import { FEATHER_CLUE_CONFIG as config } from './featherConfig'

const SIZE = { width: 2.7, length: 7 }

/** Shows a feather that comes from the direction of the soulmate, hovers before the bird and flies off again. */
export class FeatherClueManager {
  active = false
  /** Seconds since the feather appeared. */
  elapsed = 0
  /** Phase of the sway, in radians. */
  phase = 0
  /** Direction of the soulmate when the feather appeared. It isn't updated. */
  readonly dir = new Vector3(0, 0, 1)
  /** Position of the bird, which the feather follows with a delay. */
  readonly anchor = new Vector3()
  readonly group = new Group()
  readonly #disposables = new Belongings()
  readonly #feather: Mesh<PlaneGeometry, MeshBasicMaterial>

  constructor(scene: Scene) {
    const map = this.#disposables.keep(paintFeather())
    const look = { map, transparent: true, opacity: 0, side: DoubleSide, depthWrite: false, fog: false }
    const material = this.#disposables.keep(new MeshBasicMaterial(look))
    this.#feather = new Mesh(this.#disposables.keep(shapeFeather()), material)
    this.#feather.renderOrder = 20
    this.group.add(this.#feather)
    this.group.visible = false
    scene.add(this.group)
  }

  isActive(): boolean {
    return this.active
  }

  trigger(from: Vector3, to: Vector3): void {
    this.dir.subVectors(to, from).setY(0)
    if (this.dir.length() > 0.001) this.dir.normalize()
    else this.dir.set(0, 0, 1)
    this.anchor.copy(from)
    this.elapsed = this.phase = 0
    this.active = this.group.visible = true
    this.#place(0)
  }

  /** Moves the feather. Call once per frame. */
  update(dt: number, bird: Vector3): void {
    if (!this.active) return
    const step = Math.min(dt, 0.1)
    this.elapsed += step
    if (this.elapsed >= config.duration) this.hide()
    this.anchor.lerp(bird, 1 - Math.exp(-config.followLag * step))
    this.phase += config.swayFreq * 2 * Math.PI * step
    const leaves = config.fadeOutStart * config.duration
    this.#place(Math.max(0, (this.elapsed - leaves) / (config.duration - leaves)))
  }

  hide(): void {
    this.active = this.group.visible = false
  }

  dispose(): void {
    this.hide()
    this.group.removeFromParent()
    this.#disposables.dispose()
  }

  /** Places the feather. `gone` is 0 while it comes and hovers, and rises to 1 while it leaves. */
  #place(gone: number): void {
    const { dir, anchor, phase, elapsed } = this
    const coming = 1 - (1 - Math.min(elapsed / (config.duration * config.fadeOutStart), 1)) ** 3
    const ahead = mix(config.approachDistance, config.holdDistance, coming) + 140 * gone ** 2
    const up = mix(config.approachHeight, config.holdHeight, coming) + 60 * gone ** 2
    const sway = Math.sin(phase) * config.swayAmp * (0.4 + 0.6 * coming)
    this.group.position.set(
      anchor.x + dir.x * ahead + dir.z * sway,
      anchor.y + up + Math.cos(2 * phase) * config.bobAmp,
      anchor.z + dir.z * ahead - dir.x * sway,
    )
    this.group.rotation.y = Math.atan2(dir.x, dir.z)
    this.group.scale.setScalar(config.scale)
    this.#feather.rotation.set(
      Math.PI / 2 + Math.sin(phase) * config.pitchAmp, // the feather lies flat, with its tip ahead
      Math.cos(phase) * config.bankAmp,
      Math.sin(0.5 * phase + 1.3) * config.spinAmp,
    )
    this.#feather.material.opacity = Math.min(1, elapsed / config.fadeInTime, 1 - gone)
  }
}

/** Creates the shape of the feather, whose tip and edges are bent down. */
function shapeFeather(): PlaneGeometry {
  const { width, length } = SIZE
  const geometry = new PlaneGeometry(width, length, 4, 12)
  const { position } = geometry.attributes
  for (let i = 0; i < position.count; i++) {
    const along = position.getY(i) / length + 0.5
    const across = position.getX(i) / (width / 2)
    position.setZ(i, along ** 2 * length * 0.1 + across ** 2 * 0.15)
  }
  return geometry
}

function paintFeather(): CanvasTexture {
  const canvas = Object.assign(document.createElement('canvas'), { width: 256, height: 512 })
  const pen = canvas.getContext('2d')
  if (pen) {
    pen.fillStyle = pen.strokeStyle = 'white'
    pen.moveTo(158, 30)
    pen.bezierCurveTo(216, 110, 212, 270, 146, 388)
    pen.quadraticCurveTo(128, 400, 114, 388)
    pen.bezierCurveTo(100, 280, 112, 120, 158, 30)
    pen.fill()
    pen.beginPath()
    pen.lineWidth = 9
    pen.lineCap = 'round'
    pen.moveTo(112, 490)
    pen.quadraticCurveTo(110, 434, 124, 392)
    pen.stroke()
  }
  const texture = new CanvasTexture(canvas)
  texture.minFilter = texture.magFilter = LinearFilter
  texture.generateMipmaps = false
  return texture
}
