import { afterEach, expect, it, vi } from 'vitest'
import { EventBus } from './EventBus'

interface Events {
  outer: number
  inner: string
}

afterEach(() => vi.restoreAllMocks())

it('calls handlers in the order of subscription, nested events first, even when one throws', () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const bus = new EventBus<Events>()
  const seen: unknown[] = []
  const failure = new Error('broken')
  bus.on('outer', () => {
    throw failure
  })
  bus.on('outer', (n) => {
    bus.emit('inner', 'a')
    seen.push(n)
  })
  bus.on('inner', (text) => seen.push(text))
  bus.emit('outer', 1)
  expect(seen).toEqual(['a', 1])
  expect(errors.mock.calls).toEqual([['Error in event handler for outer:', failure]])
})

it('subscribes a handler only once, and may unsubscribe it more than once', () => {
  const bus = new EventBus<Events>()
  const heard = vi.fn()
  const stop = bus.on('outer', heard)
  bus.on('outer', heard)
  bus.emit('outer', 1)
  expect(heard).toHaveBeenCalledOnce()

  stop()
  stop()
  bus.emit('outer', 2)
  bus.on('outer', heard)
  bus.clear()
  stop()
  bus.emit('outer', 3)
  expect(heard).toHaveBeenCalledOnce()
})
