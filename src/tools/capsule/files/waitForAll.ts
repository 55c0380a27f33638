import type { CapsuleStage } from '../CapsuleStage'

/**
 * Waits until everything in the picture is loaded. False when something could not be read and the user doesn't want the
 * picture without it.
 */
export async function waitForAll(stage: CapsuleStage): Promise<boolean> {
  const { resources, format } = stage
  resources.retry()
  await resources.whenLoaded()
  if (stage.format !== format) throw new Error('Another format was chosen before everything was there.')
  const { missing } = resources
  return !missing.length || confirm(`Could not be read: ${missing.join(', ')}. Save the picture as it is?`)
}
