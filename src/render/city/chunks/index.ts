import { ShaderChunk } from 'three'
import air from './air.glsl?raw'
import foliage from './foliage.glsl?raw'
import groundShadow from './groundShadow.glsl?raw'
import hash from './hash.glsl?raw'
import noise from './noise.glsl?raw'
import sway from './sway.glsl?raw'
import terrain from './terrain.glsl?raw'
import worldEdge from './worldEdge.glsl?raw'

/** Registers GLSL code that shaders of the city can include, such as `#include <city/air>`. */
Object.assign(ShaderChunk, {
  'city/air': air,
  'city/foliage': foliage,
  'city/groundShadow': groundShadow,
  'city/hash': hash,
  'city/noise': noise,
  'city/sway': sway,
  'city/terrain': terrain,
  'city/worldEdge': worldEdge,
})
