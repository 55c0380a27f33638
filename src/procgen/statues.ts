import type { CityConfig, StaticModel } from '@/core/cities/types'
import { tileLocalToLonLat } from '@/core/tileMaths'
import { type DateLandmark, setProceduralDateLandmarks } from '@/i18n/dateLandmarks'
import type { StatueSite } from './landmarks/centralStatue'
import type { MinorStatueSite, ProceduralCityPlan } from './ProceduralCityPlan'
import { hash01 } from './seededRandom'
import { tileFrame } from './tiles/tileFrame'

const NAME = 'The Pigeon'
const REFERENCE = `custom/${NAME}`

/**
 * Adds the great golden pigeon, the only landmark of a generated city. There is none where the plan has no dry place
 * for it.
 */
export function addCentralStatue(config: CityConfig, plan: ProceduralCityPlan): void {
  const site = plan.getStatueSite()
  if (!site) {
    setProceduralDateLandmarks('procedural', {})
    return
  }
  const position = statuePosition(site, plan)
  const [lat, lon] = position
  config.staticModels = [centralStatue(plan.seed, lat, lon)]
  config.customLandmarks = [{ name: NAME, lat, lon }]
  config.landmarks = { [REFERENCE]: NAME }
  config.validation.totalLandmarks = 1
  setProceduralDateLandmarks('procedural', { [REFERENCE]: position })
}

/** Adds the small statues in parks. They aren't landmarks: nobody has to discover them. */
export function addMinorStatues(config: CityConfig, plan: ProceduralCityPlan): void {
  const statues = plan.getMinorStatueSites().map((site, i) => minorStatue(site, i, plan))
  config.staticModels = [...(config.staticModels ?? []), ...statues]
}

const poseModel = (pose: number): string => `./models/pigeon-statue-pose${pose}.glb`

const centralStatue = (seed: number, lat: number, lon: number): StaticModel => ({
  name: NAME,
  model: poseModel(1 + Math.floor(4 * hash01(seed, 'statuePose'))),
  lat,
  lon,
  targetHeight: 140 + Math.floor(80 * hash01(seed, 'statueH')),
  rotation: Math.floor(360 * hash01(seed, 'statueRot')),
  bakeSkinned: true,
  osmRef: REFERENCE,
  brilliantGold: true,
  collision: { radiusScale: 0.55 },
  signLineDropFrac: 0.15,
})

function minorStatue(site: MinorStatueSite, index: number, plan: ProceduralCityPlan): StaticModel {
  const [lat, lon] = statuePosition(site, plan)
  return {
    name: `Pigeon Statue ${index + 1}`,
    model: poseModel(site.pose),
    lat,
    lon,
    targetHeight: Math.round(10 * site.height) / 10,
    rotation: site.rotation,
    liftY: site.plinthTop,
    bakeSkinned: true,
    brilliantGold: true,
    collision: { radiusScale: 0.5 },
  }
}

function statuePosition({ x, z, gx, gz }: StatueSite, { ground: { frame } }: ProceduralCityPlan): DateLandmark {
  const { cx, cz } = tileFrame(gx, gz, frame.tileSize)
  const [tileX, tileY] = [frame.baseTileX + gx, frame.baseTileY + gz]
  const [lon, lat] = tileLocalToLonLat(x - cx, z - cz, frame.zoom, tileX, tileY)
  return [lat, lon, tileX, tileY]
}
