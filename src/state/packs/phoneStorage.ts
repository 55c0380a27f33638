/** False if the phone has no room for so many bytes. True if there is room, and if that is unknown. */
export async function checkStorageAvailable(bytes: number): Promise<boolean> {
  const { quota = 0, usage = 0 } = (await navigator.storage?.estimate?.().catch(() => null)) ?? {}
  const free = quota - usage
  return free <= 0 || free >= bytes
}
