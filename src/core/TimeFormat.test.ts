import { expect, it } from 'vitest'
import { formatPlayTime, formatTime } from './TimeFormat'

it('writes minutes and seconds', () => {
  expect([0, 59.9, 60, 3599, 3725].map(formatTime)).toEqual(['0:00', '0:59', '1:00', '59:59', '62:05'])
})

it('splits a play time', () => {
  expect(formatPlayTime(3661.7)).toEqual({ hours: 1, minutes: 1, seconds: 1 })
})
