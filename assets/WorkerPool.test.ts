import { expect, test } from 'vitest'
import { WorkerPool } from './WorkerPool'

const module = `data:text/javascript,${encodeURIComponent(`
  const paths = {
    exit: () => process.exit(3),
    late: () => new Promise(() => setTimeout(() => { throw new Error('too late') })),
    never: () => new Promise(() => {}),
  }
  export const builder = { make: async (path) => paths[path]?.() ?? new TextEncoder().encode(path) }
`)}`

test('a file that ends its worker fails alone, and the others are made by a new one', async () => {
  const pool = new WorkerPool(2)
  const jobs = ['exit', 'ding', 'exit', 'late', 'dong', 'exit', 'dang'].map((path) =>
    pool.make(module, path).then(
      (bytes) => new TextDecoder().decode(bytes ?? undefined),
      (error: Error) => error.message.split('\n')[0],
    ),
  )
  const exit = "assets: exit can't be made: its worker ended with code 3"
  const late = "assets: late can't be made: its worker ended with code 1: Error: too late"
  expect(await Promise.all(jobs)).toEqual([exit, 'ding', exit, late, 'dong', exit, 'dang'])
  await pool.close()
})

test('a pool that closes ends the wait for its files', async () => {
  const pool = new WorkerPool(1)
  const jobs = ['never', 'ding'].map((path) => pool.make(module, path))
  await pool.close()
  expect(await Promise.all(jobs)).toEqual([null, null])
})
