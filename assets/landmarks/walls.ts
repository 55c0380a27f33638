import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { Facade, Roof } from '@/procgen/records'
import { bakeForcefields } from '@/world/collision/bakeForcefields'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import { Sculptor } from '../cities/landmarkShapes/Sculptor'
import { type LandmarkModel, landmarkModels, standingGeometry } from './models'

/** Nobody flies lower. Metres. */
const SOLID_FROM = 150
/** A tower of iron bars is as solid as the boxes, one upon the other, that hold them. Metres. */
const BOX_HEIGHT = 24

/** Models that birds can fly into. */
export const tallModels = landmarkModels.filter(({ landmark }) => landmark.height > SOLID_FROM)

/** `landmark_eiffel-tower` */
export const wallsKey = ({ path }: LandmarkModel): string => `landmark_${path.replace(/^.*\/|\.glb$/g, '')}`

export function writeWalls(model: LandmarkModel): Promise<object> {
  const { heading, height } = model.landmark
  const position = standingGeometry(model).getAttribute('position')
  const angle = (heading * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  const out = new GeometryAccumulator()
  const boxes = new Sculptor(out, 0, 0, heading).paint(Facade.stone, Roof.metal)
  for (let bottom = SOLID_FROM - BOX_HEIGHT; bottom < height; bottom += BOX_HEIGHT) {
    let reach = 0
    for (let i = 0; i < position.count; i++) {
      const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)]
      if (y < bottom || y > bottom + BOX_HEIGHT) continue
      reach = Math.max(reach, Math.abs(x * sin - z * cos), Math.abs(x * cos + z * sin))
    }
    boxes.box(0, 0, 2 * reach, 2 * reach, bottom, Math.min(height, bottom + BOX_HEIGHT))
  }
  const geometry = out.build()
  return bakeForcefields(geometry ? [geometry] : [], model.world, mergeForcefieldConfig(model.city))
}
