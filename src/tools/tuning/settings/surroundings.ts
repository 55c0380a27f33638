/*
 * Exposes the settings of the city's heights, its far fade, the clouds and the windsocks. Where
 * the game can report a value it is read from there; the fade and the cloud opacity are remembered
 * here, and start from the values given below.
 */
import { MathUtils } from 'three'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import type { GameWorld } from '@/game/GameWorld'
import { raiseCity } from '@/world/presentation/swoop'
import { type Accessor, at, follow, live } from '../records'

export function heights(world: GameWorld, bird: PlayerObject) {
  return live({
    offset: raised(world, 'groundHeight'),
    pigeonHeight: at(bird.position, 'y'),
    terrainOffset: raised(world, 'terrainHeight'),
  })
}

/** Accessor for the height at which the city or its ground rests. Dives raise both from there. */
function raised({ cityGrid }: GameWorld, name: 'groundHeight' | 'terrainHeight'): Accessor<number> {
  const write = (height: number) => {
    cityGrid[name] = height
    // Applies the new height at once with the current dive offset, so that a change in mid-dive
    // keeps the rise.
    raiseCity(cityGrid, cityGrid._swoopOffset)
  }
  return [() => cityGrid[name], write]
}

export function farFade({ cityGrid }: GameWorld) {
  const fade = { enabled: true, start: 2150, end: 2750 }
  // The city takes all three values together, so a change of one passes on the other two as well.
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
          // Scatters the clouds anew around the height: 200 with a variation of 40 puts them
          // between 180 and 220. Changing the variation alone moves none here; the next write of
          // the height uses it.
          position.y = height + MathUtils.randFloatSpread(sky.heightVariation)
        }
      },
    ],
    scale: [() => sky.cloudScale, (scale: number) => sky.setCloudScale(scale)],
    heightVariation: at(sky, 'heightVariation'),
    baseOpacity: [
      () => baseOpacity,
      (opacity: number) => {
        // Kept apart from the clouds because each has its own opacity, and there may be none to
        // read from.
        baseOpacity = opacity
        for (const cloud of sky.clouds.values()) cloud.baseOpacity = opacity
      },
    ],
  })
}

export function windsocks({ cityGrid: { windsockManager: socks } }: GameWorld) {
  // A city without windsocks gets an empty record, so its rows are absent.
  if (!socks) return {}
  const { container } = socks
  // The uniform objects are kept, not their values, so later reads follow what the manager sets in
  // them.
  const { size, cullDistance } = container.material.uniforms
  return live({
    enabled: [() => container.visible, (on: boolean) => socks.setEnabled(on)],
    scale: [() => size.value as number, (scale: number) => socks.setScale(scale)],
    yOffset: at(container.position, 'y'), // height above the ground
    cullDistance: [() => cullDistance.value as number, (distance: number) => socks.setCullDistance(distance)],
  })
}
