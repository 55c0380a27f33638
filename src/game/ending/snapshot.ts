import { MathUtils, type Object3D, PerspectiveCamera, Vector3, WebGLRenderTarget } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { GameWorld } from '../GameWorld'

/** Width and height of the picture, in pixels. */
const SIZE = 512
const FIELD_OF_VIEW = 50
/** Wingspan of a bird in the picture, as a share of the picture's width. */
const WINGS_IN_PICTURE = 0.42
/** Wingspan of a pigeon's model, in units of the model. */
const PIGEON_WINGS = 0.66

const UP = new Vector3(0, 1, 0)

/** Takes a picture of the player's bird beside `other` or else the soulmate. Null if there is no bird. */
export async function captureSnapshot(world: GameWorld, other?: Object3D | null): Promise<Blob | null> {
  const { renderer, scene, camera, playerManager, pigeonManager, flock, fogManager, allActivePigeons } = world
  const bird = playerManager.playerObject
  if (!bird) return null
  const subject = other ?? pigeonManager.chosenPigeon
  const player = bodyOf(bird)
  const partner = subject ? bodyOf(subject) : player
  const view = placeCamera(player, partner, bird.rotation.y)
  const { TARGET_SIZE } = GameConstants.PLAYER
  const pigeonSize = PIGEON_WINGS * GameConstants.PIGEON.MODEL_SCALE.x
  const shrinkPlayer = enlarge(bird, player, wingsInPicture(view, player) / TARGET_SIZE)
  const shrinkPartner =
    subject && enlarge(subject, partner, wingsInPicture(view, partner) / (other ? TARGET_SIZE : pigeonSize))
  const target = new WebGLRenderTarget(SIZE, SIZE, { samples: 4 })
  flock.show(allActivePigeons, view)
  fogManager.updateSkyDomeTransform(view)
  renderer.setRenderTarget(target)
  try {
    renderer.render(scene, view)
  } finally {
    renderer.setRenderTarget(null)
    shrinkPlayer()
    shrinkPartner?.()
    fogManager.updateSkyDomeTransform(camera)
    flock.show(allActivePigeons, camera)
  }

  const pixels = new Uint8Array(4 * SIZE * SIZE)
  try {
    await renderer.readRenderTargetPixelsAsync(target, 0, 0, SIZE, SIZE, pixels)
  } finally {
    target.dispose()
  }
  return develop(pixels)
}

/** Wingspan that a bird at this place needs in the picture, in world units. */
const wingsInPicture = ({ position, fov }: PerspectiveCamera, place: Vector3): number =>
  WINGS_IN_PICTURE * 2 * position.distanceTo(place) * Math.tan((fov / 2) * MathUtils.DEG2RAD)

/** Places the camera beside the line from one bird to the other, so that both are in the picture. */
function placeCamera(player: Vector3, partner: Vector3, heading: number): PerspectiveCamera {
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, 1, 0.1, GameConstants.CAMERA.FAR)
  const between = partner.clone().sub(player)
  const aim = player
    .clone()
    .addScaledVector(between, 0.55)
    .add(new Vector3(0, 2, 0))
  const side = between.clone().cross(UP).normalize()
  if (side.lengthSq() < 0.01) side.set(Math.sin(heading), 0, Math.cos(heading))
  const distance = Math.max(45, 1.5 * Math.max(5, between.length()) + GameConstants.PLAYER.TARGET_SIZE)
  camera.position.copy(aim).addScaledVector(side, -distance)
  camera.position.y += 10
  camera.lookAt(aim)
  camera.updateMatrixWorld()
  return camera
}

/** Position at which a bird is drawn. The player's model is above or below its object. */
const bodyOf = (bird: Object3D): Vector3 => (bird.children[0] ?? bird).getWorldPosition(new Vector3())

/** Scales a bird around its body. Returns a function that undoes it. */
function enlarge(bird: Object3D, body: Vector3, factor: number): () => void {
  const position = bird.position.clone()
  const scale = bird.scale.clone()
  bird.position.lerpVectors(body, position, factor)
  bird.scale.multiplyScalar(factor)
  return () => {
    bird.position.copy(position)
    bird.scale.copy(scale)
  }
}

/** Encodes the picture as JPEG. The GPU's rows start at the bottom, and transparent things leave holes in its alpha. */
function develop(pixels: Uint8Array): Promise<Blob | null> {
  const picture = new ImageData(SIZE, SIZE)
  const row = 4 * SIZE
  for (let y = 0; y < SIZE; y++) picture.data.set(pixels.subarray(y * row, (y + 1) * row), (SIZE - 1 - y) * row)
  for (let alpha = 3; alpha < pixels.length; alpha += 4) picture.data[alpha] = 255
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = SIZE
  canvas.getContext('2d')?.putImageData(picture, 0, 0)
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9))
}
