/*
 * Runs a crew against a small workshop held in a data URL, whose paths end the worker, throw late,
 * hang or succeed, and checks what each order gets.
 */
import { expect, test } from 'vitest'
import { Crew } from './crew'

const module = `data:text/javascript,${encodeURIComponent(`
  const paths = {
    exit: () => process.exit(3),
    late: () => new Promise(() => setTimeout(() => { throw new Error('too late') })),
    never: () => new Promise(() => {}),
  }
  export const workshop = { make: async (path) => paths[path]?.() ?? new TextEncoder().encode(path) }
`)}`

test('a file that ends its worker fails alone, and the others are made by the next one', async () => {
  // Two workers face seven orders, so the queue empties only if ended workers are replaced.
  const crew = new Crew(2)
  const orders = ['exit', 'ding', 'exit', 'late', 'dong', 'exit', 'dang'].map((path) =>
    crew.make(module, path).then(
      (bytes) => new TextDecoder().decode(bytes ?? undefined),
      (error: Error) => error.message.split('\n')[0],
    ),
  )
  const exit = "assets: exit can't be made: its worker ended with code 3"
  const late = "assets: late can't be made: its worker ended with code 1: Error: too late"
  expect(await Promise.all(orders)).toEqual([exit, 'ding', exit, late, 'dong', exit, 'dang'])
  await crew.close()
})

test('nobody waits for a crew that has gone home', async () => {
  const crew = new Crew(1)
  // 'never' holds the only worker while 'ding' still queues, so closing must settle both running
  // and waiting orders.
  const orders = ['never', 'ding'].map((path) => crew.make(module, path))
  await crew.close()
  expect(await Promise.all(orders)).toEqual([null, null])
})
