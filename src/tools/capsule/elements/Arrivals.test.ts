/*
 * Checks, with readings that end on command, how `Arrivals` tracks what is wanted, coming and
 * missing. `setUp` registers one loader; each reading leaves its ending in `answers`, and the path
 * of one that succeeds without being aborted goes to `stands`.
 */
import { expect, test, vi } from 'vitest'
import { Arrivals } from './Arrivals'

/** A model that is read from a slow disk: `answer` says how that ends, for each reading in turn. */
function setUp() {
  const arrivals = new Arrivals()
  const answers: ((error?: Error) => void)[] = []
  const stands: string[] = []
  const bird = arrivals.expect('bird', async (path: string, signal) => {
    await new Promise<void>((resolve, reject) => answers.push((error) => (error ? reject(error) : resolve())))
    // A reading that was superseded still ends, but must not put up its model.
    if (!signal.aborted) stands.push(path)
  })
  return { arrivals, bird, answers, stands }
}

test('only what was wanted last arrives, and whoever waits for the picture waits for that', async () => {
  const { arrivals, bird, answers, stands } = setUp()
  bird.want('dove')
  bird.want('dove')
  bird.want('crow')
  expect(arrivals.coming).toEqual(['bird'])
  const whole = vi.fn()
  void arrivals.settle().then(whole)
  answers[0]()
  // Gives pending promise callbacks time to run; otherwise the next check could pass too early.
  await new Promise(setImmediate)
  expect(whole).not.toHaveBeenCalled()
  answers[1]()
  await vi.waitFor(() => expect(whole).toHaveBeenCalled())
  expect(stands).toEqual(['crow'])
  // Three wishes, two readings: the repeated dove starts none.
  expect(answers).toHaveLength(2)
})

test('what could not be read is missing while it is shown, and read again when asked for', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { arrivals, bird, answers, stands } = setUp()
  bird.want('dove')
  answers[0](new Error('offline'))
  await arrivals.settle()
  bird.want('dove') // a slider moves
  expect(arrivals.missing).toEqual(['bird'])
  // The same wish does not repeat a failed reading; that takes `tryAgain`, or another wish in
  // between.
  expect(answers).toHaveLength(1)

  bird.want(false)
  arrivals.tryAgain()
  // What is no longer wanted is neither missing nor read again.
  expect([arrivals.missing, answers.length]).toEqual([[], 1])
  bird.want('dove')
  answers[1](new Error('offline'))
  await arrivals.settle()
  arrivals.tryAgain()
  answers[2]()
  await arrivals.settle()
  expect([arrivals.missing, stands]).toEqual([[], ['dove']])
})
