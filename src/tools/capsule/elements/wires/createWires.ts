/*
 * Hangs wires between computed ends and sets instanced birds on them. Each refresh frees the
 * previous geometry and builds everything again from the parameters. The bird's shape is loaded
 * separately, so wires can appear first; once it has arrived, another refresh adds the birds.
 * Materials and the loaded shape outlast a refresh and are freed at the end.
 */
import {
  type BufferGeometry,
  Group,
  InstancedMesh,
  Mesh,
  MeshBasicMaterial,
  type PerspectiveCamera,
  type Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { parkMiller } from '@/core/prng'
import type { Scenery } from '@/menu/scenery'
import { generateCatenaryPoints, perch, perchingPlaces, WIRES, wireEnds, wireGeometry } from '@/menu/wires/catenary'
import { readModel, shapeOf } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER, PIGEON_EDGE_LAYER } from '../../picture/layers'
import type { Poster } from '../Poster'

const PIGEON = './models/pigeon_still.glb'

const BEHIND = WIRES.slice(0, 3)

/** Creates wires behind the signs, and the birds that sit on them. The same parameters always give the same places. */
export function createWires(params: CapsuleParams, _camera: PerspectiveCamera, { resources }: Poster): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const wireMaterial = disposables.keep(new MeshBasicMaterial({ color: 0x1a1a1a }))
  const perchedPigeonMaterial = disposables.keep(new MeshBasicMaterial())
  /** The current wires and their birds, which every refresh replaces. */
  const current = disposables.keep(new Belongings())
  let pigeon: BufferGeometry | null = null

  const pigeons = resources.add('perched pigeons', async (path: string, signal) => {
    const { scene } = await readModel(path)
    if (signal.aborted) return
    pigeon = shapeOf(scene)
    // Kept with the lasting things, not with the current ones, because the next refresh would
    // otherwise free the shape that it needs again.
    if (pigeon) disposables.keep(pigeon)
    // Refreshes before this point left the birds out, as there was no shape to draw.
    refresh()
  })

  function perchPigeons(wires: readonly Vector3[][]): void {
    if (!pigeon) return
    // The generator starts again from the seed every time, so a change of colour, for example,
    // doesn't move the birds to other places.
    const places = perchingPlaces(params, wires.length, parkMiller(params.perchedPigeonSeed))
    const birds = current.keep(new InstancedMesh(pigeon, perchedPigeonMaterial, places.length))
    // Each place names a wire by its index and a position `t` along it, from which the matrix of
    // one bird is made.
    for (const [i, { wire, t }] of places.entries()) birds.setMatrixAt(i, perch(params, wires[wire], t))
    enableLayers(birds, PIGEON_EDGE_LAYER)
    object.add(birds)
  }

  function refresh(): void {
    current.dispose()
    object.clear()
    // Birds need wires to sit on, so hiding the wires also stops the request for their model.
    const hasPigeons = params.showWires && params.showPerchedPigeons && params.perchedPigeonCount > 0
    pigeons.request(hasPigeons && PIGEON)
    if (!params.showWires) return
    // The points are kept because the birds sit on the same curves from which the wires are built.
    const wires = BEHIND.map((wire) => generateCatenaryPoints(...wireEnds(wire, params), wire.sag * params.wiresSag))
    for (const [i, points] of wires.entries())
      object.add(new Mesh(current.keep(wireGeometry(points, BEHIND[i].radius)), wireMaterial))
    if (hasPigeons) {
      perchedPigeonMaterial.color.set(params.perchedPigeonColor)
      perchPigeons(wires)
    }
    enableLayers(object, FOREGROUND_LAYER)
  }

  return { object, refresh, dispose: () => disposables.dispose() }
}
