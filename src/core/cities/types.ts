import type { BuildingParameters } from './buildingDefaults'
import type { Rgb, Vec3 } from './values'

export type CityId = 'london-abridged' | 'london' | 'nyc' | 'paris' | 'tokyo' | 'amsterdam' | 'procedural'

/**
 * Everything the game knows about a city before it loads a tile. One unit of the world is a metre; the origin is the
 * north-west corner of tile (`minX`, `minY`), x grows to the east and z to the south.
 *
 * The records are shared and never copied: read them, and write only to the generated city's.
 */
export interface CityConfig extends CityData {
  world: CityData['world'] & {
    bounds: { min_x: number; max_x: number; min_z: number; max_z: number }
    center: { x: number; z: number }
  }
  osm: CityData['osm'] & {
    /** The tile at the world's origin, which is grid cell (0, 0). */
    baseTile: { x: number; y: number }
  }
  geographic: {
    bounds: { min_lat: number; min_lon: number; max_lat: number; max_lon: number }
    center: { lat: number; lon: number }
  }
  validation: Required<CityData['validation']> & {
    tilesX: number
    tilesY: number
    tileCount: number
    worldAreaSqm: number
  }
  visuals: CityVisuals & { postProcessing: PostProcessingLook }
}

/** The values of a city that are written by hand. `deriveCityConfig` computes the rest. */
export interface CityData {
  id: CityId
  name: string
  world: {
    /** Metres along one edge of a tile. */
    tileSize: number
    unitsPerMeter: number
  }
  osm: {
    zoomLevel: number
    /** First and last columns and rows of the city's tiles. */
    tileBounds: { minX: number; maxX: number; minY: number; maxY: number }
  }
  terrain: { useRuntimeDisplacement: boolean }
  visuals: CityVisuals
  assets: CityAssets
  globe: { lat: number; lon: number }
  validation: { totalLandmarks: number }
  landmarks: Landmarks
  customLandmarks?: CustomLandmark[]
  customModels?: Record<string, CustomModel>
  staticModels?: StaticModel[]
  /** Tiles, as "column_row", that get a sheet of water beneath them. */
  waterBackstopTiles?: string[]
  /** Tiles, as "zoom_column_row", that the maps draw as not in use. */
  mapPreview?: { inactiveTiles?: string[] }
  /** Seed and size of a generated city. */
  procedural?: { seed: number; tilesX: number; tilesY: number }
}

/** Addresses of the city's folders. They end in "/", so that a file's name can be appended. */
export interface CityAssets {
  tiles: string
  streets: string
  places: string
  maps: string
}

export type AssetKind = keyof CityAssets

/** Names of landmarks in the city's own language, by reference: "node/…", "way/…", "relation/…" or "custom/…". */
export type Landmarks = Record<string, string>

/** A landmark that the map data lacks. `landmarks` holds it as "custom/" and its name. */
export interface CustomLandmark {
  name: string
  lat: number
  lon: number
}

interface PlacedModel {
  /** Path of the glTF file. */
  model: string
  scale?: number
  /** Rotation about the vertical axis, in degrees. */
  rotation?: number
  /** Height of the model's foot, in the model's own units. */
  baseY?: number
  /** Distance of the name sign from the top, as a share of the model's height. */
  signLineDropFrac?: number
}

/** A model that replaces a landmark's mesh in its tile. */
export interface CustomModel extends PlacedModel {
  name?: string
}

/** A model that is placed at a coordinate and isn't part of a tile. */
export interface StaticModel extends PlacedModel {
  name?: string
  lat: number
  lon: number
  /** Height in metres to which the model is scaled. */
  targetHeight?: number
  /** Height of the model above the ground, in metres. */
  liftY?: number
  /** Reference of the landmark that this model shows. */
  osmRef?: string
  /** Whether a skinned model is turned into a plain mesh in its current pose. */
  bakeSkinned?: boolean
  brilliantGold?: boolean
  collision?: { radiusScale?: number }
}

/** How a city looks. No code reads the values marked "unread". */
export interface CityVisuals {
  atmosphere: { description: string }
  fog: FogLook
  lighting: { skyColor: Rgb; groundColor: Rgb; fogColor: Rgb }
  building: BuildingLook
  tree: TreeLook
  road: RoadLook
  water: WaterLook
  grass: GrassLook
  terrain: TerrainLook
  ambient?: AmbientLook
  postProcessing?: Partial<PostProcessingLook>
}

export interface FogLook {
  color: Rgb
  density: number
  /** Strength of the fog near the ground, 0 to 1; 0 when absent. */
  groundFogStrength?: number
  /** Height above the ground up to which the ground fog reaches; 30 when absent. */
  groundFogHeight?: number
  /** Height of the ground in the scene, from which the fog is measured; −150 when absent. */
  groundLevel?: number
  /** Width of the strip in which the city's edge fades into fog, for a camera 1 km away; 500 when absent. */
  edgeFadeWidth?: number
  adaptiveGroundFog?: AdaptiveGroundFog
  monochrome?: boolean
}

/** Ground fog that differs from tile to tile, by the height of the buildings. Heights are metres. */
export interface AdaptiveGroundFog {
  enabled?: boolean
  /** Height below which buildings don't count; 0 when absent. */
  minBuildingHeight?: number
  /** How many of the tallest buildings are averaged; 6 when absent. */
  topHeightsSample?: number
  /** Average height up to which a tile is low-rise; 24 when absent. */
  minProfileHeight?: number
  /** Average height from which on a tile is high-rise; 160 when absent. */
  maxProfileHeight?: number
  lowRise?: Pick<FogLook, 'groundFogStrength' | 'groundFogHeight' | 'groundLevel'>
  highRise?: Pick<FogLook, 'groundFogStrength' | 'groundFogHeight' | 'groundLevel'>
}

export interface BuildingLook extends Partial<BuildingParameters> {
  /** Colour at the foot of a building; `tipColor` is the one at its top. */
  baseColor: Rgb
  tipColor: Rgb
  windowTint: Rgb // unread
  warmth: number
  /** How much buildings differ from one another. */
  variation: number
}

export interface TreeLook {
  baseColor: Rgb
  tipColor: Rgb
  lightSpacing: number // unread
  treeVariation: number // unread
  rimStrength: number // unread
  translucency: number // unread
  barkColor: Rgb // unread
  barkHighlight: Rgb // unread
}

export interface RoadLook {
  baseColor: Rgb
  lightColor: Rgb
  /** `lightColor` when absent. */
  laneColor?: Rgb // unread
  lightSpacing: number
  headlightIntensity: number
  headlightSizeMin: number
  headlightSizeMax: number
  roadNoiseScale: number
  roadNoiseStrength: number
  roadAoStrength: number
  roadEdgeDarkenWidth: number
  roadEdgeDarkenStrength: number
  roadSheenStrength: number // unread
  roadPatchStrength: number // unread
  roadStreakStrength: number // unread
  roadCrownStrength: number // unread
  roadLaneMarkStrength: number
}

export interface WaterLook {
  color: Rgb
  fresnelStrength: number
  fresnelPower: number
  /** Moving crests on open water. */
  waves?: boolean
  /** Square metres from which water counts as open; 4,000,000 when absent. */
  waveMinArea?: number
  /** Camera distance in metres at which the crests begin to fade; 500 when absent. */
  waveFadeStart?: number
  /** Camera distance in metres from which the crests are invisible; 2200 when absent. */
  waveFadeEnd?: number
}

export interface GrassLook {
  color: Rgb
  noiseStrength: number
  fresnelDarken: number
  warmth: number
  rimStrength: number
}

export interface TerrainLook {
  warmSage: Rgb
  coolGreen: Rgb
  neutralGreen: Rgb
  biomeNoiseScale1: number
  biomeNoiseScale2: number
  biomeNoiseScale3: number
  patchNoiseScale: number
  detailNoiseScale: number // unread
  patchStrength: number
  detailStrength: number // unread
}

export type AmbientType = 'leaves' | 'snow' | 'mist' | 'drizzle' | 'roseHaze' | 'neonHaze'

/** Weather in the air around the camera. */
export interface AmbientLook {
  type: AmbientType
  /** Number of particles relative to the preset; 1 when absent. */
  density?: number
}

export interface PostProcessingLook {
  edgeStrength: number
  pseudoNormalStrength: number
  filmGrainIntensity: number
  brightness: number
  gamma: number
  windowBloomStrength: number
  sunRaysWarmth: Rgb
  /** Direction towards the sun. Its length doesn't matter. */
  sunDirection: Vec3
  /** Default of the window-bloom setting in this city; off when absent. */
  windowBloomEnabled?: boolean
}
