import { Group, Mesh } from 'three'
import type { Bench } from '../scripts/bench'
import { wrapAngle } from '../src/core/maths'
import { solidCity } from '../src/flight/collision/testTown'
import { LEVEL, startFlight } from '../src/flight/testFlight'
import { pointInPolygon, polygonCentroid } from '../src/procgen/geometry2d'
import { ProceduralTileBuilder } from '../src/procgen/meshes/ProceduralTileBuilder'
import { ProceduralCityPlan } from '../src/procgen/ProceduralCityPlan'
import { computeBuildingForcefields } from '../src/world/collision/extractForcefields'
import { mergeForcefieldConfig } from '../src/world/collision/forcefieldConfig'

const SEED = 7
const DOWNTOWN = [4, 2] as const
const GROUND = -300
const RAISED = 210
const STEPS = 1000

/** Measures how long it takes to find the walls of a tile full of towers, and to fly among them in a full dive. */
export default async function (bench: Bench): Promise<void> {
  const plan = new ProceduralCityPlan(SEED)
  const tile = new Group().add(await new ProceduralTileBuilder(plan).build(...DOWNTOWN))
  tile.position.y = GROUND
  const isBuildingMesh = ({ name }: Mesh) => name === 'proc_buildings'
  let triangles = 0
  tile.traverse((mesh) => {
    if (mesh instanceof Mesh && isBuildingMesh(mesh)) triangles += (mesh.geometry.index?.count ?? 0) / 3
  })
  const config = mergeForcefieldConfig('procedural')
  const best: number[] = [] // the fastest run of each piece of work, since a busy machine only adds time
  for (let run = 0; run < 30; run++) {
    let piece = 0
    let from = performance.now()
    const yieldFn = async () => {
      best[piece] = Math.min(best[piece] ?? Infinity, performance.now() - from)
      piece++
      from = performance.now()
      return true
    }
    await computeBuildingForcefields({ rootObject: tile, config, isBuildingMesh, yieldFn })
    await yieldFn()
  }
  const { circles } = await computeBuildingForcefields({ rootObject: tile, config, isBuildingMesh })
  bench.count('triangles, and walls found in them', `${triangles}, ${circles?.length}`)
  bench.times('finding walls, between two turns', best, 4)

  const { city } = solidCity(circles ?? [], RAISED)
  const towers = plan.getTileBuildings(...DOWNTOWN).filter(({ yTop }) => yTop + GROUND + RAISED > 115)
  const { flight, bird, controls } = await startFlight({ cityGrid: city })
  const input = { ...LEVEL, rotationAxisX: 0, movingForward: true }
  const samples: number[] = []
  let [contacts, inside] = [0, 0]
  const resolve = flight._resolveBuildingForcefieldPenetration.bind(flight)
  flight._resolveBuildingForcefieldPenetration = (x, z) => {
    const contact = resolve(x, z)
    if (contact) contacts++
    return contact
  }
  flight.setDeltaTime(1 / 60)
  controls.key = 1
  for (let round = 0; round < 60; round++) {
    const target = polygonCentroid(towers[(round * 7) % towers.length].poly)
    let time = 0
    for (let step = 0; step < STEPS; step++) {
      const turn = wrapAngle(Math.atan2(target.x - bird.position.x, target.z - bird.position.z) - bird.rotation.y)
      input.rotationAxisX = Math.max(-1, Math.min(1, 2 * turn))
      const from = performance.now()
      flight.updatePlayer(input)
      time += performance.now() - from
      if (towers.some(({ poly }) => pointInPolygon(bird.position, poly))) inside++
    }
    samples.push(time / STEPS)
  }
  bench.times('flight step among towers', samples.slice(10), 0.1)
  bench.count('steps, contacts, times inside', `${60 * STEPS}, ${contacts}, ${inside}`)

  const near = flight._nearbyForcefields
  const { x, z } = bird.position
  const query = () => {
    for (let i = 0; i < STEPS; i++) city.getNearbyBuildingForcefields(x, z, 220, near, 95, 2, 8)
  }
  const queries: number[] = []
  for (let run = 0; run < 30; run++) {
    const from = performance.now()
    query()
    queries.push((performance.now() - from) / STEPS)
  }
  bench.times(`a query that finds ${near.length} walls`, queries.slice(5), 0.02)
  const before = process.memoryUsage().heapUsed
  for (let i = 0; i < 20; i++) query()
  bench.count('heap taken by a query', Math.round((process.memoryUsage().heapUsed - before) / STEPS / 20), 'bytes')
}
