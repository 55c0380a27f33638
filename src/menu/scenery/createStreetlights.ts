/*
 * Moves a row of glowing squares whose place and opacity are worked out anew each frame from the
 * total time, not from the last frame. `refresh` settles their number and colour, and `update`
 * then moves, fades and turns them. They share one geometry, but each has its own material because
 * its opacity differs.
 */
import { Color, Group, Mesh, PlaneGeometry, type ShaderMaterial, type Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { mix, smoothstep } from '@/core/maths'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import { createGlowMaterial } from './createGlowMaterial'

/** Soft lights that wander from left to right between the posts and the city, and fade at both ends. */
export function createStreetlights(params: MenuParams, eye: Vector3): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const square = disposables.keep(new PlaneGeometry())
  const glowColor = { value: new Color() }
  let lights: {
    mesh: Mesh<PlaneGeometry, ShaderMaterial>
    opacity: { value: number }
    brightness: number
    phase: number
  }[] = []

  function refresh(): void {
    glowColor.value.set(params.streetlightColor)
    // The shared `glowColor` has already recoloured every material, so only a new count needs new
    // meshes.
    if (lights.length === params.streetlightCount) return
    for (const { mesh } of lights) mesh.material.dispose()
    object.clear()
    lights = Array.from({ length: params.streetlightCount }, (_, i) => {
      const opacity = { value: 0 }
      const mesh = new Mesh(square, createGlowMaterial({ glowColor, opacity, falloff: { value: 1.5 } }))
      object.add(mesh)
      return {
        mesh,
        opacity,
        brightness: 0.7 + 0.3 * Math.random(),
        phase: (2 * Math.PI * i) / params.streetlightCount,
      }
    })
  }
  refresh()
  disposables.onDispose(() => {
    for (const { mesh } of lights) mesh.material.dispose()
  })

  return {
    object,
    update(time) {
      const { streetlightMinX, streetlightMaxX, streetlightY, streetlightZ, streetlightFadeSpeed: fade } = params
      for (const { mesh, opacity, brightness, phase } of lights) {
        // With four lights, the phases start them at 0, 0.25, 0.5 and 0.75 of the way. Brighter
        // ones move faster, by a factor between 1.08 and 1.2.
        const ways = time * params.streetlightMoveSpeed * (0.8 + 0.4 * brightness) + phase / (2 * Math.PI)
        const way = ways % 1
        const bob = 0.06 * Math.sin(0.3 * time + 3 * phase) + 0.03 * Math.sin(0.7 * time + 1.7 * phase)
        const flicker = 0.92 + 0.08 * Math.sin(1.1 * time + 5 * phase)
        // Zero at both ends, which hides the jump when `way` wraps from 1 to 0. With a fade of
        // 0.1, a light at 0.95 has half its strength.
        opacity.value = smoothstep(0, fade, Math.min(way, 1 - way)) * flicker * brightness * params.streetlightOpacity
        mesh.position.set(mix(streetlightMinX, streetlightMaxX, way), streetlightY + bob, streetlightZ)
        mesh.scale.setScalar(params.streetlightSize)
        mesh.lookAt(eye)
      }
    },
    refresh,
    dispose: () => disposables.dispose(),
  }
}
