import { BufferAttribute, BufferGeometry, MathUtils, Points, type Scene, type ShaderMaterial } from 'three'
import { addToScene, airMaterial, FARTHEST, removeFromScene } from './air'
import fragmentShader from './star.frag.glsl?raw'
import vertexShader from './star.vert.glsl?raw'

const { randFloat } = MathUtils
const STARS = 300

/** Faint, twinkling stars in a band above the horizon. Their colour is a lighter shade of the fog. */
export class Stars {
  readonly points: Points<BufferGeometry, ShaderMaterial>

  constructor(scene: Scene) {
    const uniforms = { time: { value: 0 }, opacity: { value: 0.7 }, pixelRatio: { value: 1 } }
    this.points = addToScene(scene, new Points(scatterStars(), airMaterial({ uniforms, vertexShader, fragmentShader })))
    this.points.renderOrder = FARTHEST
    this.points.visible = false
    this.points.onBeforeRender = (renderer) => {
      uniforms.pixelRatio.value = renderer.getPixelRatio()
    }
  }

  setEnabled(on: boolean): void {
    this.points.visible = on
  }

  update(dt: number): void {
    this.points.material.uniforms.time.value += dt
  }

  dispose(): void {
    removeFromScene(this.points)
  }
}

function scatterStars(): BufferGeometry {
  const directions = new Float32Array(3 * STARS)
  for (let i = 0; i < directions.length; i += 3) {
    const turn = randFloat(0, 2 * Math.PI)
    const fromZenith = randFloat(0.28, 0.47) * Math.PI
    directions[i] = Math.sin(fromZenith) * Math.cos(turn)
    directions[i + 1] = Math.cos(fromZenith)
    directions[i + 2] = Math.sin(fromZenith) * Math.sin(turn)
  }
  const each = (least: number, most: number) => Float32Array.from({ length: STARS }, () => randFloat(least, most))
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(directions, 3))
    .setAttribute('phase', new BufferAttribute(each(0, 2 * Math.PI), 1))
    .setAttribute('aSize', new BufferAttribute(each(2.5, 4.5), 1))
}
