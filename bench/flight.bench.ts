/*
 * Times flight, camera and trails one after another, then estimates how much heap a step of flight
 * and camera takes. All parts use the one flight that is started here, so each goes on from where
 * the last one left it.
 */
import { startFlight } from '../src/flight/testFlight'

interface Report {
  times(what: string, samples: readonly number[], aim?: number): void
  count(what: string, value: number | string, unit?: string): void
}

const STEPS = 1000
const gliding = { movingBackward: false }
const trailSource = { getInputState: () => gliding }

/**
 * Measures the steps of a bird that turns, climbs, dives and rolls without a rest. Each sample is the mean of 1,000
 * steps.
 */
export default async function (report: Report): Promise<void> {
  const { flight, controls, fly } = await startFlight()
  flight.windEnabled = true
  const turning = { movingForward: true, rotatingLeft: true }
  // The time is divided by STEPS, so the work passed in must do exactly that many steps.
  const run = (step: () => void) => {
    const samples: number[] = []
    for (let round = 0; round < 60; round++) {
      // The key goes through -1, 0 and 1 in turn: round 0 gives -1, round 1 gives 0, round 2 gives
      // 1. It is set before the clock starts.
      controls.key = (round % 3) - 1
      controls.roll = 1
      const from = performance.now()
      step()
      samples.push((performance.now() - from) / STEPS)
    }
    return samples.slice(10) // the first rounds warm up
  }
  report.times(
    'flight step',
    run(() => fly(STEPS / 60, turning)),
    0.1,
  )
  const view = () => {
    for (let i = 0; i < STEPS; i++) flight.cameraController?.update(1 / 60)
  }
  report.times('camera step', run(view), 0.1)

  const { trailManager, playerObject } = flight
  trailManager?.setWindBoost(30, 30)
  const draw = () => {
    for (let i = 0; i < STEPS; i++) {
      playerObject?.translateZ(1.3)
      trailManager?.updatePlayerTrail(playerObject, trailSource)
    }
  }
  report.times('three trails, every second frame', run(draw), 0.1)

  // Short-lived objects count too, as long as they have not been collected.
  const before = process.memoryUsage().heapUsed
  fly(STEPS / 60, turning)
  view()
  report.count('heap taken by a step of both', Math.round((process.memoryUsage().heapUsed - before) / STEPS), 'bytes')
}
