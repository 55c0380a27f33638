import { RateLimiterMemory } from 'rate-limiter-flexible'

/** How many errors are logged per minute. Who finds a way to cause one can't fill the disk with it. */
const limit = new RateLimiterMemory({ points: 20, duration: 60 })

export const logError = (error: unknown): void =>
  void limit.consume('errors').then(
    () => console.error(error),
    () => {},
  )
