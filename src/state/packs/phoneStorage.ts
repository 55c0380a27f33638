/** False only when the phone is sure that so many bytes are too many. */
export async function checkStorageAvailable(bytes: number): Promise<boolean> {
  const { quota = 0, usage = 0 } = (await navigator.storage?.estimate?.().catch(() => null)) ?? {}
  const free = quota - usage
  return free <= 0 || free >= bytes
}
