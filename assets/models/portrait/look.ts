// Shows the posters' pigeons from all sides, with their texture. To see them after a change:
//   npm run look -- --size 2400x1200 "/assets/models/portrait/look.html" --until "document.title === 'ready'" pigeons.png
import {
  Box3,
  Color,
  DirectionalLight,
  HemisphereLight,
  LinearSRGBColorSpace,
  MathUtils,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  TextureLoader,
  Vector3,
  WebGLRenderer,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { mix } from '@/core/maths'

/**
 * Parts of the model file names loaded below, one bird a row.
 */
const birds = ['1772381242792', '1772381236567', '1772381290650']
/** Camera positions, one a column: degrees around the bird, degrees up, and distance. */
const sides = [
  [70, 0, 7],
  [20, 5, 7],
  [-30, 5, 7],
  [160, 25, 7],
  [90, 60, 7],
  [25, 0, 2],
]

const map = await new TextureLoader().loadAsync('/models/Dove_di.png')
// Texture coordinates in glTF count from the top, as the atlas does, so the loader's usual flip
// must be off.
map.flipY = false
map.colorSpace = SRGBColorSpace
const feathers = new MeshStandardMaterial({ map, roughness: 0.6 })
const scene = new Scene()
scene.background = new Color(0x8a96a2)
const sun = new DirectionalLight('white', 2.6)
scene.add(sun, new HemisphereLight('white', 0x666670, 1.4))

const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true })
renderer.outputColorSpace = LinearSRGBColorSpace // posters don't convert colours either
renderer.setSize(innerWidth, innerHeight)
// The scissor also limits the clearing before each render, so pictures drawn earlier stay in their
// cells.
renderer.setScissorTest(true)
document.body.append(renderer.domElement)
const [width, height] = [innerWidth / sides.length, innerHeight / birds.length]
const camera = new PerspectiveCamera(20, width / height, 0.1, 20)

for (const [row, number] of birds.entries()) {
  const { scene: bird } = await new GLTFLoader().loadAsync(`/models/pigeon-posed-${number}.glb`)
  bird.traverse((part) => {
    if (part instanceof Mesh) part.material = feathers
  })
  scene.add(bird)
  // The second argument measures the actual vertices, which gives a tighter box than transformed
  // bounding boxes.
  const { max, min } = new Box3().setFromObject(bird, true)
  const middle = max.clone().lerp(min, 0.5)
  // A rough place for the head, taken from the box: near the top and most of the way to the front.
  const head = new Vector3(mix(min.x, max.x, 0.3), max.y - 0.2, mix(min.z, max.z, 0.8))
  for (const [column, [around, up, away]] of sides.entries()) {
    // Distances under 3 are close-ups and aim at the head; here that is the last column.
    const aim = away < 3 ? head : middle
    // The polar angle counts from straight up, so 25 degrees up becomes 65.
    camera.position.setFromSphericalCoords(away, MathUtils.degToRad(90 - up), MathUtils.degToRad(around)).add(aim)
    camera.lookAt(aim)
    // Turns the light with the camera, so it comes from the viewer's upper right in each picture.
    // It needs the rotation that lookAt has just set.
    sun.position.set(1.5, 2, 2).applyQuaternion(camera.quaternion)
    // WebGL counts from the bottom, so the first of three rows starts at 2 * height.
    const place = [column * width, (birds.length - 1 - row) * height, width, height] as const
    renderer.setViewport(...place)
    renderer.setScissor(...place)
    renderer.render(scene, camera)
  }
  scene.remove(bird)
}
// Set after the last render, as the command above waits for this title.
document.title = 'ready'
