import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { Facade, Roof } from '@/procgen/records'
import { bakeForcefields } from '@/world/collision/bakeForcefields'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import { Sculptor } from '../cities/landmarkShapes/Sculptor'
import { type LandmarkModel, landmarkModels, standingGeometry } from './models'

/** Height below which birds never fly, so that no walls are needed there. Metres. */
const SOLID_FROM = 150
/** Height of the boxes whose stack stands for a tower's shape, since birds can't fly between its iron bars. Metres. */
const BOX_HEIGHT = 24

/** Models that birds can fly into. */
export const tallModels = landmarkModels.filter(({ landmark }) => landmark.height > SOLID_FROM)

/** The key of a model's walls, such as "landmark_eiffel-tower". */
export const wallsKey = ({ path }: LandmarkModel): string => `landmark_${path.replace(/^.*\/|\.glb$/g, '')}`

/** Bakes the walls of a model from a stack of boxes that enclose it. */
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
