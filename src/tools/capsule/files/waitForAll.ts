import type { CapsuleStage } from '../CapsuleStage'

/** Waits until the picture has all that it shows. False: something can't be read, and nobody wants it without that. */
export async function waitForAll(stage: CapsuleStage): Promise<boolean> {
  const { resources, format } = stage
  resources.retry()
  await resources.whenLoaded()
  if (stage.format !== format) throw new Error('Another format was chosen before everything was there.')
  const { missing } = resources
  return !missing.length || confirm(`Could not be read: ${missing.join(', ')}. Save the picture as it is?`)
}
