import { expect, test } from 'vitest'
import { copyOf, findFault, follow, live, writeInto } from './records'

/**
 * A record like the console's: values of its own, one that is stored in the game, and a group that the game may
 * replace.
 */
function settings() {
  // Created anew for each call, so writes in one test can't reach another.
  const game = { density: 0.002, camera: { speed: 2, offset: { x: 1, y: 2 } } }
  const record = {
    isOn: true,
    color: '#102030',
    sizes: [1, 2, 3],
    fog: live({ density: [() => game.density, (density: number) => Object.assign(game, { density })] }),
    camera: follow(() => game.camera),
  }
  return { game, record }
}

test('values are written into the game, and unknown names are ignored', () => {
  const { game, record } = settings()
  const { camera } = record
  game.camera = { speed: 3, offset: { x: 5, y: 6 } } // the game has replaced the group
  // `JSON.parse` makes `__proto__` an ordinary own field, unlike an object literal, so the text
  // really carries these names to `writeInto`.
  const values = JSON.parse(
    `{ "fog": { "density": 0.5, "__proto__": { "isBad": true } }, "camera": { "offset": { "y": 9, "z": 4 } },
       "sizes": [7], "unheardOf": { "a": 1 }, "__proto__": { "isBad": true } }`,
  )
  expect(findFault(record, values, 'settings')).toBeNull()
  writeInto(record, values)
  expect(game).toEqual({ density: 0.5, camera: { speed: 3, offset: { x: 5, y: 9 } } })
  // Arrays are written by index: one element replaces the first and leaves the rest.
  expect(record.sizes).toEqual([7, 2, 3])
  expect(record.camera).toBe(camera)
  expect(record).not.toHaveProperty('unheardOf')
  expect({}).not.toHaveProperty('isBad')
  expect(copyOf(record).fog).toEqual({ density: 0.5 })
})

// `1e999` parses to Infinity, which `JSON.stringify` prints as null, hence the second message.
test.each([
  ['{ "fog": { "density": "0.5" } }', 'settings.fog.density is "0.5"'],
  ['{ "fog": { "density": 1e999 } }', 'settings.fog.density is null'],
  ['{ "fog": null }', 'settings.fog is no record'],
  ['{ "fog": [1] }', 'settings.fog is no record'],
  ['{ "sizes": { "0": 1 } }', 'settings.sizes is no record'],
  ['{ "isOn": 1 }', 'settings.isOn is 1'],
  ['{ "color": "red" }', 'settings.color is "red"'],
  ['{ "camera": { "offset": { "x": null } } }', 'settings.camera.offset.x is null'],
  ['7', 'settings is no record'],
])('findFault rejects %s', (text, fault) => {
  expect(findFault(settings().record, JSON.parse(text), 'settings')).toBe(fault)
})
