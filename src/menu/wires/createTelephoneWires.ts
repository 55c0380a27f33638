import { type BufferGeometry, DoubleSide, Group, InstancedMesh, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { parkMiller } from '@/core/prng'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import { generateCatenaryPoints, perch, perchingPlaces, WIRES, wireEnds, wireGeometry } from './catenary'

/** Movement of each wire in the wind. Speeds are radians per second. */
const WIND = [
  { phase: 0, speed: 0.8, amount: 0.12 },
  { phase: 1.2, speed: 0.65, amount: 0.15 },
  { phase: 2.5, speed: 0.9, amount: 0.1 },
  { phase: 0.7, speed: 0.75, amount: 0.18 },
]

/** Two pigeons that sit side by side on a wire, for players who have finished every city. */
const PAIR = { wire: 1, places: [0.655, 0.67], scale: 1.3, lift: 0.1 }

const MIRRORED = new Vector3(-1, 1, 1)

/** Makes four wires in the wind, and the pigeons on them. The same seed gives the same places. */
export function createTelephoneWires(params: MenuParams, pigeon: BufferGeometry | null): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const wireMaterial = new MeshBasicMaterial({ color: 0x1a1a1a })
  const perchedPigeonMaterial = new MeshBasicMaterial({ side: DoubleSide }) // mirrored birds show their backs
  /** What the present wires and birds have to dispose of when new ones replace them. */
  const wireDisposables = new Belongings()

  function hangWires(): void {
    wireDisposables.dispose()
    object.clear()
    perchedPigeonMaterial.color.set(params.perchedPigeonColor)
    const places = perchingPlaces(params, WIRES.length, parkMiller(params.perchedPigeonSeed))
    for (const [i, span] of WIRES.entries()) {
      const [start, end] = wireEnds(span, params)
      const points = generateCatenaryPoints(start, end, 0.1 * span.sag * params.wiresSag * start.distanceTo(end))
      const wire = new Mesh(wireDisposables.keep(wireGeometry(points, span.radius)), wireMaterial)
      object.add(wire)
      if (!pigeon || !params.perchedPigeonCount) continue
      const perches = places.filter(({ wire }) => wire === i).map(({ t }) => perch(params, points, t))
      if (i === PAIR.wire && params.isColorMode)
        perches.push(...PAIR.places.map((t) => perch(params, points, t, PAIR.scale, PAIR.lift)))
      const birds = wireDisposables.keep(new InstancedMesh(pigeon, perchedPigeonMaterial, perches.length))
      for (const [k, matrix] of perches.entries()) birds.setMatrixAt(k, k % 2 ? matrix.scale(MIRRORED) : matrix)
      wire.add(birds)
    }
  }

  hangWires()
  disposables.keep(wireMaterial)
  disposables.keep(perchedPigeonMaterial)
  if (pigeon) disposables.keep(pigeon)
  disposables.keep(wireDisposables)

  return {
    object,
    update(time) {
      for (const [i, { phase, speed, amount }] of WIND.entries()) {
        const wind = time * speed + phase
        const { position, rotation } = object.children[i]
        position.set(0.18 * Math.sin(wind), 0.08 * Math.sin(0.7 * wind), 0.12 * Math.cos(0.5 * wind))
        position.multiplyScalar(amount)
        rotation.z = 0.03 * Math.sin(0.6 * wind) * amount
      }
    },
    refresh: hangWires,
    dispose: () => disposables.dispose(),
  }
}
