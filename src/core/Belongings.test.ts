import { afterEach, expect, it, vi } from 'vitest'
import { Belongings } from './Belongings'

afterEach(() => vi.restoreAllMocks())

it('gives back everything once, last first, past a failure', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const mine = new Belongings()
  const order: string[] = []
  const page = new EventTarget()
  mine.keep({ dispose: () => order.push('first') })
  mine.onDispose(() => {
    throw new Error('lost')
  })
  page.addEventListener('blur', () => order.push('heard'), { signal: mine.signal })
  mine.onDispose(() => order.push('last'))

  page.dispatchEvent(new Event('blur'))
  mine.dispose()
  mine.dispose()
  page.dispatchEvent(new Event('blur'))
  expect(order).toEqual(['heard', 'last', 'first'])
  expect(mine.signal.aborted).toBe(false) // ready for a second life
})
