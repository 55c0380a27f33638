import type { CapsuleStage } from '../CapsuleStage'

/** Waits until the picture has all that it shows. False: something can't be read, and nobody wants it without that. */
export async function waitForAll(stage: CapsuleStage): Promise<boolean> {
  const { arrivals, format } = stage
  arrivals.tryAgain()
  await arrivals.settle()
  if (stage.format !== format) throw new Error('Another format was chosen before everything was there.')
  const { missing } = arrivals
  return !missing.length || confirm(`Could not be read: ${missing.join(', ')}. Save the picture as it is?`)
}
