/** Into the folder where the browser puts such things. */
export function save(content: Blob, name: string): void {
  const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(content), download: name })
  link.click()
  URL.revokeObjectURL(link.href)
}

/** Whoever waits for a file hears why there is none. */
export async function saveOrTell(saving: Promise<void>): Promise<void> {
  try {
    await saving
  } catch (error) {
    console.error('CapsuleScene: Failed to save:', error)
    alert(`This could not be saved. ${error instanceof Error ? error.message : error}`)
  }
}
