import { type BufferGeometry, DoubleSide, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { parkMiller } from '@/core/prng'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import { generateCatenaryPoints, perchingPlaces, pointOnWire, wireGeometry } from './catenary'

/** From x, y, z of the parameters. Speeds are radians a second. */
const WIRES = [
  { from: [-8, 0.5, 0], to: [20, 0, -2], sag: 1, radius: 0.015, windPhase: 0, windSpeed: 0.8, windAmount: 0.12 },
  {
    from: [-10, 0, -1],
    to: [22, -0.5, -3],
    sag: 1.2,
    radius: 0.012,
    windPhase: 1.2,
    windSpeed: 0.65,
    windAmount: 0.15,
  },
  { from: [-6, 1, 1], to: [18, 0.5, -1], sag: 0.85, radius: 0.018, windPhase: 2.5, windSpeed: 0.9, windAmount: 0.1 },
  {
    from: [-12, -0.5, -2],
    to: [24, -1, -4],
    sag: 1.4,
    radius: 0.01,
    windPhase: 0.7,
    windSpeed: 0.75,
    windAmount: 0.18,
  },
]

/** They have found each other: one wire, side by side. */
const PAIR = { wire: 1, places: [0.655, 0.67], scale: 1.3, lift: 0.1 }

const MIRRORED = new Vector3(-1, 1, 1)

/** Four wires in the wind, and the pigeons that ride on them: at every start in the same places. */
export function createTelephoneWires(params: MenuParams, pigeon: BufferGeometry | null): Scenery {
  const object = new Group()
  const mine = new Belongings()
  const wireMaterial = new MeshBasicMaterial({ color: 0x1a1a1a })
  const perchedPigeonMaterial = new MeshBasicMaterial({ side: DoubleSide }) // every other bird is seen in the mirror
  /** Of this stringing: the next one takes them down. */
  const strung = new Belongings()

  function string(): void {
    strung.dispose()
    object.clear()
    perchedPigeonMaterial.color.set(params.perchedPigeonColor)
    const places = perchingPlaces(params, WIRES.length, parkMiller(params.perchedPigeonSeed))
    for (const [i, { from, to, sag, radius }] of WIRES.entries()) {
      const [start, end] = [from, to].map(
        ([x, y, z]) => new Vector3(params.wiresX + x, params.wiresY + y, params.wiresZ + z),
      )
      const points = generateCatenaryPoints(start, end, 0.1 * sag * params.wiresSag * start.distanceTo(end))
      const wire = new Mesh(strung.keep(wireGeometry(points, radius)), wireMaterial)
      object.add(wire)
      if (!pigeon || !params.perchedPigeonCount) continue
      const perches = places.filter(({ wire }) => wire === i).map(({ t }) => perch(points, t))
      if (i === PAIR.wire && params.isColorMode)
        perches.push(...PAIR.places.map((t) => perch(points, t, PAIR.scale, PAIR.lift)))
      const birds = strung.keep(new InstancedMesh(pigeon, perchedPigeonMaterial, perches.length))
      for (const [k, matrix] of perches.entries()) birds.setMatrixAt(k, k % 2 ? matrix.scale(MIRRORED) : matrix)
      wire.add(birds)
    }
  }

  function perch(points: readonly Vector3[], t: number, size = 1, lift = 0): Matrix4 {
    const scale = params.perchedPigeonScale * size
    const { x, y, z } = pointOnWire(points, t)
    return new Matrix4()
      .makeRotationY(params.perchedPigeonRotY)
      .scale(new Vector3(scale, scale, scale))
      .setPosition(x, y + params.perchedPigeonOffsetY + lift, z)
  }

  string()
  mine.keep(wireMaterial)
  mine.keep(perchedPigeonMaterial)
  if (pigeon) mine.keep(pigeon)
  mine.keep(strung)

  return {
    object,
    update(time) {
      for (const [i, { windPhase, windSpeed, windAmount }] of WIRES.entries()) {
        const wind = time * windSpeed + windPhase
        const { position, rotation } = object.children[i]
        position.set(0.18 * Math.sin(wind), 0.08 * Math.sin(0.7 * wind), 0.12 * Math.cos(0.5 * wind))
        position.multiplyScalar(windAmount)
        rotation.z = 0.03 * Math.sin(0.6 * wind) * windAmount
      }
    },
    refresh: string,
    dispose: () => mine.dispose(),
  }
}
