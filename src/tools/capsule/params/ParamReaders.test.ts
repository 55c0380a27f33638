/*
 * Checks that reading through a view subscribes its reader, and that one call to `notify` runs
 * each reader at most once.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { createParams } from './applyLook'
import { ParamReaders } from './ParamReaders'

test('a reader is notified of changes to every parameter that it has ever read', () => {
  const params = reactive(createParams('Main', 'Noir'))
  const readers = new ParamReaders(params)
  const heard: string[] = []
  const fog = readers.add(({ fogNear, fogFar }) => heard.push(`fog ${fogNear} ${fogFar}`))
  const bird = readers.add(() => heard.push('bird'))

  // Adding a reader reads nothing, so nobody is subscribed to `fogFar` yet.
  readers.notify('fogFar')
  expect(heard).toEqual([])
  readers.notifyAll()
  expect(heard.splice(0)).toEqual([`fog ${params.fogNear} ${params.fogFar}`, 'bird'])

  fog.fogNear = 3
  expect(params.fogNear).toBe(3)
  // This read outside the callback is what subscribes `bird` to `treeX`.
  expect(bird.treeX).toBe(params.treeX) // as after a model was loaded
  // Two names concern `fog`, yet it runs once.
  readers.notify('fogNear', 'fogFar', 'treeX')
  expect(heard.splice(0)).toEqual([`fog 3 ${params.fogFar}`, 'bird'])
  readers.notify('treeX')
  expect(heard).toEqual(['bird'])
})
