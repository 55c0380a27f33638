import type { Group, PerspectiveCamera, Scene, WebGLRenderer } from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import type { PlayerManager } from '@/flight/PlayerManager'
import type { InputHandler } from '@/input/InputHandler'
import type { NetworkManager } from '@/net/NetworkManager'
import type { BuildingShadowMap } from '@/render/BuildingShadowMap'
import type { PostProcessingManager } from '@/render/post/PostProcessingManager'
import type { StatsManager } from '@/render/StatsManager'
import type { WindowManager } from '@/render/WindowManager'
import type { AmbientParticles } from '@/world/ambience/AmbientParticles'
import type { EdgeBarrier } from '@/world/ambience/EdgeBarrier'
import type { FogManager } from '@/world/ambience/FogManager'
import type { PlaneTrails } from '@/world/ambience/PlaneTrails'
import type { Stars } from '@/world/ambience/Stars'
import type { VolumetricClouds } from '@/world/ambience/VolumetricClouds'
import type { CityGrid } from '@/world/CityGrid'
import type { RoofHighlight } from '@/world/roofs/RoofHighlight'
import type { DustCloud } from './air/DustCloud'
import type { CooEffectManager } from './coo/CooEffectManager'
import type { SoulmateDoveManager } from './dove/SoulmateDoveManager'
import type { HeadwindEffectManager } from './effects/HeadwindEffectManager'
import type { PickupEffectManager } from './effects/PickupEffectManager'
import type { FeatherClueManager } from './feather/FeatherClueManager'
import type { Flock } from './pigeons/Flock'
import type { MaterialManager } from './pigeons/MaterialManager'
import type { Pigeon } from './pigeons/Pigeon'
import type { PigeonManager } from './pigeons/PigeonManager'
import type { RemotePlayerManager } from './remotePlayers/RemotePlayerManager'
import type { GridSectionManager } from './sections/GridSectionManager'
import type { PickupManager } from './seeds/PickupManager'
import type { HtmlTextEntry } from './texts/HtmlTextRenderer'

/** The objects of one game's 3D world. None of them may become reactive. */
export interface GameWorld {
  readonly scene: Scene
  readonly camera: PerspectiveCamera
  readonly renderer: WebGLRenderer
  readonly models: GameModels

  readonly inputHandler: InputHandler
  readonly cityGrid: CityGrid
  readonly buildingShadowMap: BuildingShadowMap
  readonly playerManager: PlayerManager
  readonly postProcessingManager: PostProcessingManager
  readonly windowManager: WindowManager

  readonly dust: DustCloud
  readonly fogManager: FogManager
  readonly volumetricClouds: VolumetricClouds
  readonly stars: Stars
  readonly planeTrails: PlaneTrails
  readonly ambientParticles: AmbientParticles
  readonly edgeBarrier: EdgeBarrier
  readonly roofHighlight: RoofHighlight
  readonly materialManager: MaterialManager
  readonly pigeonManager: PigeonManager
  readonly flock: Flock
  readonly gridSectionManager: GridSectionManager
  readonly cooEffectManager: CooEffectManager
  readonly pickupManager: PickupManager
  readonly seedBursts: PickupEffectManager
  readonly headwind: HeadwindEffectManager
  readonly featherClue: FeatherClueManager
  /** Absent in a game whose players look for one another. */
  readonly soulmateDove?: SoulmateDoveManager
  readonly statsManager?: StatsManager
  /** Present only in a game with others. */
  readonly remotePlayerManager?: RemotePlayerManager
  /** Present only in a game with others. */
  readonly networkManager?: NetworkManager

  /** All pigeons that are loaded. The managers share this list. */
  readonly allActivePigeons: Pigeon[]
  /** Replies and clues of pigeons that are on the screen. */
  readonly activeHtmlTexts: HtmlTextEntry[]
}

/** The loaded models of birds. One is null if its file is missing: a simple shape is then drawn instead. */
export interface GameModels {
  player: GLTF | null
  pigeon: Group | null
}
