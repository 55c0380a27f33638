/*
 * Runs as soon as the page loads: the key in the address decides between one landmark on a
 * turntable and a list of links. For one landmark, a single function finds its record, builds
 * shape and water, hands both to the turntable and fills in the title. Hot updates replace the
 * functions that it calls and run it again, so renderer and camera outlive an edit.
 */
import { cityManager } from '@/core/CityManager'
import { getCityConfig } from '@/core/cities'
import { type Geometry, GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { emitFlatPolygon, PROC_WATER_Y } from '@/procgen/meshes/groundFaces'
import { waterOf } from '../../../assets/cities/ground/landmarkSite'
import { Water } from '../../../assets/cities/ground/Water'
import { buildLandmark, famous } from '../../../assets/cities/landmarkShapes'
import { type MapCityId, mapCityIds, type SketchLandmark, sketchLandmarks } from '../../../assets/cities/landmarks'
import { Turntable } from './Turntable'

/*
 * landmark.html?key=way/5013364 turns one landmark, and builds it anew when its file changes. landmark.html lists all.
 */
const key = new URLSearchParams(location.search).get('key')
/** London's small map comes last: nearly all of its landmarks are those of the large one. */
const cities = mapCityIds.toReversed()
/**
 * Without a key in the address `key` is null, which equals no landmark's key, so the list appears,
 * as it does for an unknown key.
 */
const city = cities.find((id) => landmarkOf(id, sketchLandmarks))
if (city) turn(city)
else listAll()

function landmarkOf(id: MapCityId, read: typeof sketchLandmarks): SketchLandmark | undefined {
  return read(id).find((landmark) => landmark.key === key)
}

function turn(id: MapCityId): void {
  // Must come before the turntable, whose constructor reads the current city for its textures, fog
  // and position.
  cityManager.setCurrentCity(id)
  const table = new Turntable()
  const title = document.body.appendChild(document.createElement('header'))
  let [build, read] = [buildLandmark, sketchLandmarks]
  const show = () => {
    const landmark = landmarkOf(id, read)
    // An edit may have removed the landmark or changed its key. The last picture then stays.
    if (!landmark) return
    const geometry = build(landmark)
    table.show(landmark, geometry, buildWater(landmark))
    const { names, width, depth, height } = landmark
    const triangles = (geometry.index.length / 3).toLocaleString('en')
    // Replaces the title of the previous build. The name is filled in afterwards as text, so its
    // characters are not read as markup.
    title.innerHTML = '<h1></h1><div></div><a href="?">All landmarks</a>'
    title.children[0].textContent = names.en
    title.children[1].textContent = `${height} m high, ${width} × ${depth} m, ${triangles} triangles`
  }
  show()
  import.meta.hot?.accept(
    ['../../../assets/cities/landmarkShapes', '../../../assets/cities/landmarks'],
    ([shapes, landmarks]) => {
      // After an update only the changed module is passed in, the other is undefined, so its
      // function stays as it was.
      build = shapes?.buildLandmark ?? build
      read = landmarks?.sketchLandmarks ?? read
      show()
    },
  )
}

/** The water in the basins of a landmark. */
function buildWater(landmark: SketchLandmark): Geometry | null {
  // The landmark is moved to 0, 0 below, so this square reaches 500 to each side of it.
  const reach = { minX: -500, maxX: 500, minZ: -500, maxZ: 500 }
  const out = new GeometryAccumulator()
  for (const polygon of new Water(waterOf({ ...landmark, x: 0, z: 0 })).in(reach).polys)
    emitFlatPolygon(out, polygon, PROC_WATER_Y)
  return out.build()
}

/** Lists all landmarks as links. Those with a shape of their own are highlighted. */
function listAll(): void {
  // Shared by all cities: a landmark that two of them have is linked only under the first.
  const listed = new Set<string>()
  for (const id of cities) {
    const links = sketchLandmarks(id)
      .filter((landmark) => !listed.has(landmark.key))
      .map((landmark) => {
        listed.add(landmark.key)
        const link = document.createElement('a')
        link.href = `?key=${landmark.key}`
        link.textContent = landmark.names.en
        if (landmark.key in famous) link.className = 'famous'
        return link
      })
    const heading = document.body.appendChild(document.createElement('h2'))
    heading.textContent = getCityConfig(id).name
    document.body.appendChild(document.createElement('nav')).append(...links)
  }
}
