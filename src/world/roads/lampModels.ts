import { BoxGeometry, type BufferGeometry, CylinderGeometry, TorusGeometry } from 'three'
import { fill, mergeShapes } from '../shapes'

type Color = readonly [red: number, green: number, blue: number]

const STEEL: Color = [0.28, 0.29, 0.3]
const IRON: Color = [0.1, 0.1, 0.11]
const GREEN: Color = [0.1, 0.15, 0.11]
const DARK_GREEN: Color = [0.09, 0.13, 0.1]
const CONCRETE: Color = [0.42, 0.43, 0.44]

/** An upright tube without lids, with its centre at height 0. */
const tube = (top: number, bottom: number, height: number, sides: number) =>
  new CylinderGeometry(top, bottom, height, sides, 1, true)
const standing = (top: number, bottom: number, height: number, sides: number) =>
  tube(top, bottom, height, sides).translate(0, height / 2, 0)
const lying = (top: number, bottom: number, length: number) => tube(top, bottom, length, 4).rotateZ(Math.PI / 2)

/**
 * Parts of the lamps in each city, in metres. `sides`: number of sides of a post. Arms and heads reach towards +x, over
 * the road.
 */
const LAMP_MODELS: Record<string, (sides: number) => BufferGeometry[]> = {
  nyc: (sides) => [
    metal(STEEL, standing(0.26, 0.42, 13, sides)),
    metal(STEEL, lying(0.15, 0.2, 3.4).translate(1.7, 12.6, 0)),
    light([1, 0.93, 0.72], new BoxGeometry(1.7, 0.35, 0.75).translate(3.2, 12.45, 0)),
  ],
  london: (sides) => [
    metal(IRON, standing(0.5, 0.66, 1.5, sides)),
    metal(IRON, standing(0.24, 0.4, 9.5, sides)),
    metal(IRON, new TorusGeometry(1.8, 0.16, sides - 1, sides, Math.PI / 2).rotateY(Math.PI).translate(1.8, 9.5, 0)),
    light([1, 0.8, 0.48], new BoxGeometry(0.95, 1.05, 0.95).translate(2.25, 10.55, 0)),
  ],
  paris: (sides) => [
    metal(GREEN, standing(0.55, 0.72, 1.7, sides)),
    metal(GREEN, standing(0.22, 0.38, 11, sides)),
    light([1, 0.88, 0.62], new BoxGeometry(1.05, 1.35, 1.05).translate(0, 11.6, 0)),
    metal(GREEN, tube(0.06, 0.9, 0.7, 4).translate(0, 12.6, 0)),
  ],
  tokyo: (sides) => [
    metal(CONCRETE, standing(0.24, 0.38, 10.5, sides)),
    metal(CONCRETE, lying(0.12, 0.15, 1.9).translate(0.95, 10.2, 0)),
    light([0.85, 0.95, 1], new BoxGeometry(2.1, 0.22, 0.5).translate(1.5, 10.05, 0)),
  ],
  amsterdam: (sides) => [
    metal(DARK_GREEN, standing(0.45, 0.6, 1.3, sides)),
    metal(DARK_GREEN, standing(0.22, 0.36, 9.5, sides)),
    light([1, 0.84, 0.55], tube(0.62, 0.45, 1.15, 6).translate(0, 10.05, 0)),
    metal(DARK_GREEN, tube(0.05, 0.7, 0.6, 6).translate(0, 10.9, 0)),
  ],
}

/** Creates the geometry of a city's street lamp. Every vertex has a colour and says whether it emits light. */
export const createLampModel = (city: string, sides: number): BufferGeometry =>
  mergeShapes((LAMP_MODELS[city.startsWith('london') ? 'london' : city] ?? LAMP_MODELS.nyc)(sides))

const metal = (color: Color, shape: BufferGeometry) => fill(fill(shape, 'color', color), 'emissive', [0])
const light = (color: Color, shape: BufferGeometry) => fill(fill(shape, 'color', color), 'emissive', [1])
