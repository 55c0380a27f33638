import { MathUtils } from 'three'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import type { GameWorld } from '@/game/GameWorld'
import { raiseCity } from '@/world/presentation/swoop'
import { at, follow, live, type Place } from '../records'

export function heights(world: GameWorld, bird: PlayerObject) {
  return live({
    offset: raised(world, 'groundHeight'),
    pigeonHeight: at(bird.position, 'y'),
    terrainOffset: raised(world, 'terrainHeight'),
  })
}

/** The city and the ground are where the dives have them, and these heights are where they rest. */
function raised({ cityGrid }: GameWorld, name: 'groundHeight' | 'terrainHeight'): Place<number> {
  const write = (height: number) => {
    cityGrid[name] = height
    raiseCity(cityGrid, cityGrid._swoopOffset)
  }
  return [() => cityGrid[name], write]
}

export function farFade({ cityGrid }: GameWorld) {
  const fade = { enabled: true, start: 2150, end: 2750 }
  return follow(
    () => fade,
    () => cityGrid.setFarFade(fade.enabled, fade.start, fade.end),
  )
}

export function clouds({ volumetricClouds: sky }: GameWorld) {
  let baseOpacity = 0.65
  return live({
    height: [
      () => sky.cloudHeight,
      (height: number) => {
        sky.cloudHeight = height
        for (const { position } of sky.clouds.values()) {
          position.y = height + MathUtils.randFloatSpread(sky.heightVariation)
        }
      },
    ],
    scale: [() => sky.cloudScale, (scale: number) => sky.setCloudScale(scale)],
    heightVariation: at(sky, 'heightVariation'),
    baseOpacity: [
      () => baseOpacity,
      (opacity: number) => {
        baseOpacity = opacity
        for (const cloud of sky.clouds.values()) cloud.baseOpacity = opacity
      },
    ],
  })
}

export function windsocks({ cityGrid: { windsockManager: socks } }: GameWorld) {
  if (!socks) return {}
  const { container } = socks
  const { size, cullDistance } = container.material.uniforms
  return live({
    enabled: [() => container.visible, (on: boolean) => socks.setEnabled(on)],
    scale: [() => size.value as number, (scale: number) => socks.setScale(scale)],
    yOffset: at(container.position, 'y'), // above the ground
    cullDistance: [() => cullDistance.value as number, (distance: number) => socks.setCullDistance(distance)],
  })
}
