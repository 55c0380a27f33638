/*
 * Checks which loads begin, count or are repeated as one resource is requested, hidden and
 * retried. The tests end each reading by hand: a load pushes its answer function as soon as it
 * starts, so the length of `answers` is the number of loads begun.
 */
import { expect, test, vi } from 'vitest'
import { Resources } from './Resources'

/** A model that is read from a slow disk. Each function in `answers` ends one reading, with an error or without. */
function setUp() {
  const resources = new Resources()
  const answers: ((error?: Error) => void)[] = []
  const stands: string[] = []
  const bird = resources.add('bird', async (path: string, signal) => {
    await new Promise<void>((resolve, reject) => answers.push((error) => (error ? reject(error) : resolve())))
    if (!signal.aborted) stands.push(path)
  })
  return { resources, bird, answers, stands }
}

test('only the model requested last is used, and whenLoaded waits for it', async () => {
  const { resources, bird, answers, stands } = setUp()
  bird.request('dove')
  bird.request('dove')
  bird.request('crow')
  expect(resources.loading).toEqual(['bird'])
  const whole = vi.fn()
  void resources.whenLoaded().then(whole)
  // Ends the reading of 'dove', which the request for 'crow' has already aborted, so the resource
  // must go on loading.
  answers[0]()
  // Lets pending promise callbacks run, or the next check would pass too early to prove anything.
  await new Promise(setImmediate)
  expect(whole).not.toHaveBeenCalled()
  answers[1]()
  await vi.waitFor(() => expect(whole).toHaveBeenCalled())
  expect(stands).toEqual(['crow'])
  expect(answers).toHaveLength(2)
})

test('a model that could not be read is missing while it is shown, and is read again by retry', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { resources, bird, answers, stands } = setUp()
  bird.request('dove')
  answers[0](new Error('offline'))
  await resources.whenLoaded()
  bird.request('dove') // as when a slider moves
  expect(resources.missing).toEqual(['bird'])
  expect(answers).toHaveLength(1)

  // While hidden, the bird is not listed as missing and `retry` skips it. Showing it again starts
  // the second reading.
  bird.request(false)
  resources.retry()
  expect([resources.missing, answers.length]).toEqual([[], 1])
  bird.request('dove')
  answers[1](new Error('offline'))
  await resources.whenLoaded()
  resources.retry()
  answers[2]()
  await resources.whenLoaded()
  expect([resources.missing, stands]).toEqual([[], ['dove']])
})
