import { Group, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import type { Scenery } from '@/menu/scenery'
import { generateCatenaryPoints, wireGeometry } from '@/menu/wires/catenary'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER } from '../../picture/layers'

/** Length of the wire to either side of the middle. */
const REACH = 15

/** Creates a wire across the foreground, on which a posed bird can be placed. */
export function createPerchWire(params: CapsuleParams): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const material = disposables.keep(new MeshBasicMaterial())
  const current = disposables.keep(new Belongings())
  return {
    object,
    refresh() {
      current.dispose()
      object.clear()
      if (!params.showPerchWire) return
      material.color.set(params.perchWireColor)
      const [start, end] = [-REACH, REACH].map((x) => new Vector3(x, params.perchWireY, params.perchWireZ))
      const points = generateCatenaryPoints(start, end, params.perchWireSag)
      object.add(new Mesh(current.keep(wireGeometry(points, params.perchWireRadius)), material))
      enableLayers(object, FOREGROUND_LAYER)
    },
    dispose: () => disposables.dispose(),
  }
}
