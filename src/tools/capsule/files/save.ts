/** Saves a file in the browser's folder for downloads. */
export function save(content: Blob, name: string): void {
  const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(content), download: name })
  link.click()
  URL.revokeObjectURL(link.href)
}

/** Waits for a file to be saved, and tells the user why if it fails. */
export async function saveOrTell(saving: Promise<void>): Promise<void> {
  try {
    await saving
  } catch (error) {
    console.error('CapsuleScene: Failed to save:', error)
    alert(`This could not be saved. ${error instanceof Error ? error.message : error}`)
  }
}
