import { afterEach, expect, it, vi } from 'vitest'
import { fakeFlight } from '../fakeFlight'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('a microphone that is allowed after the setting was switched off again is closed at once', async () => {
  const { input } = fakeFlight()
  const stop = vi.fn()
  let allow = (_capture: object) => {}
  const getUserMedia = () =>
    new Promise<object>((resolve) => {
      allow = resolve
    })
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  const onFailure = vi.fn()
  input.setSpeakToCoo(true, onFailure)
  input.setSpeakToCoo(false)
  allow({ getTracks: () => [{ stop }] })
  await vi.waitFor(() => expect(stop).toHaveBeenCalled())
  expect(onFailure).not.toHaveBeenCalled()
})
