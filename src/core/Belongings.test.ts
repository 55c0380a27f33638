import { afterEach, expect, it, vi } from 'vitest'
import { Belongings } from './Belongings'

afterEach(() => vi.restoreAllMocks())

it('disposes of everything once, in reverse order, even when one thing fails', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const disposables = new Belongings()
  const order: string[] = []
  const page = new EventTarget()
  disposables.keep({ dispose: () => order.push('first') })
  disposables.onDispose(() => {
    throw new Error('lost')
  })
  page.addEventListener('blur', () => order.push('heard'), { signal: disposables.signal })
  disposables.onDispose(() => order.push('last'))

  page.dispatchEvent(new Event('blur'))
  disposables.dispose()
  disposables.dispose()
  page.dispatchEvent(new Event('blur'))
  expect(order).toEqual(['heard', 'last', 'first'])
  expect(disposables.signal.aborted).toBe(false) // a new signal, since it can be used again
})
