// Shows the player's pigeon from eight sides, dressed and posed as in the game. To see it after a change to the model:
//   npm run look -- --size 2400x1000 "/assets/models/look.html" --until "document.title === 'ready'" birds.png
// "look.html?plain" shows the bare form in sunlight.
import {
  AmbientLight,
  AnimationMixer,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  MathUtils,
  Mesh,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { fitModel } from '@/flight/bird/createBird'
import { defaultPose, findBirdBones, poseBird, releasePose } from '@/flight/bird/pose'
import { dressBird, skinOf } from '@/flight/bird/skins'
import { modelVisual, steering, tricks } from '@/flight/tuning'

/**
 * Poses, one a row: the moment of the wing beat, and how far other poses are added. `narrow`: the closed tail of a fast
 * bird.
 */
const states = [
  { moment: 0.39 }, // glide
  { moment: 0.39, sweep: 1, narrow: 1 }, // fast glide
  { moment: 0.39, tuck: 1, narrow: 1 }, // barrel roll
  { moment: 0.39, brake: 1 },
  { moment: 0.84 }, // upstroke
]

/** Camera positions, one a column: degrees around the bird (0: from ahead), and degrees up. */
const sides = [
  [180, 33],
  [180, 89],
  [180, 5],
  [140, 25],
  [90, 0],
  [45, 15],
  [0, 5],
  [180, -60],
]

const plain = location.search === '?plain'
const scene = new Scene()
scene.background = new Color(0xa9b6c2)
if (plain) {
  const sun = new DirectionalLight(0xffffff, 3)
  sun.position.set(3, 8, 4)
  scene.add(sun, new HemisphereLight(0xffffff, 0x555566, 1.5))
} else scene.add(new AmbientLight(0xffffff, 1.1), new HemisphereLight(0xffffff, 0x72b575, 1.2))

const { scene: model, animations } = await new GLTFLoader().loadAsync('/models/new_pigeon/skinny-test-2.glb')
model.traverse((part) => {
  if (part instanceof Mesh) part.geometry.computeVertexNormals()
})
fitModel(model)
const feathers = { tailSpeedFactor: { value: 0 }, iriTime: { value: 0 }, iriMix: { value: 1 } }
if (!plain) dressBird(model, skinOf(null), feathers)
scene.add(new Group().add(model))

const bones = findBirdBones(model)
const mixer = new AnimationMixer(model)
const beat = mixer.clipAction(animations[0]).play()

const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true })
renderer.setSize(innerWidth, innerHeight)
renderer.setScissorTest(true)
document.body.append(renderer.domElement)
const [width, height] = [innerWidth / sides.length, innerHeight / states.length]
const camera = new PerspectiveCamera(22, width / height, 1, 200)

for (const [row, { moment, sweep = 0, tuck = 0, brake = 0, narrow = 0 }] of states.entries()) {
  releasePose(bones)
  beat.time = moment * animations[0].duration
  mixer.update(0)
  const flight = {
    pose: defaultPose,
    steering,
    tricks,
    modelVisual,
    bankAmount: 0,
    tiltAmount: 0,
    rotationMomentum: 0,
    _rollTuckBlend: tuck,
    _wingSweepBlend: sweep,
    _brakeFlareBlend: brake,
    _flutterBlend: 0,
    _flutterTime: 0,
  }
  poseBird(flight, bones, 0, 0)
  feathers.tailSpeedFactor.value = narrow
  for (const [column, [around, up]] of sides.entries()) {
    camera.position.setFromSphericalCoords(38, MathUtils.degToRad(90 - up), MathUtils.degToRad(around))
    camera.lookAt(new Vector3(0, 1, 0))
    const place = [column * width, (states.length - 1 - row) * height, width, height] as const
    renderer.setViewport(...place)
    renderer.setScissor(...place)
    renderer.render(scene, camera)
  }
}
document.title = 'ready'
