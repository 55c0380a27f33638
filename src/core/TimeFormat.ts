/** Formats seconds as "m:ss". An hour is "60:00". */
export function formatTime(seconds: number): string {
  const rest = Math.floor(seconds % 60)
  return `${Math.floor(seconds / 60)}:${String(rest).padStart(2, '0')}`
}

/** Splits seconds into whole hours, minutes and seconds, for screens with a layout of their own. */
export function formatPlayTime(seconds: number): { hours: number; minutes: number; seconds: number } {
  return {
    hours: Math.floor(seconds / 3600),
    minutes: Math.floor((seconds % 3600) / 60),
    seconds: Math.floor(seconds % 60),
  }
}

/** Formats a time as "1:02:03", or as "12:05" below an hour. */
export function formatLongTime({ hours, minutes, seconds }: ReturnType<typeof formatPlayTime>): string {
  const parts = hours ? [hours, minutes, seconds] : [minutes, seconds]
  return parts.map((part, i) => (i ? String(part).padStart(2, '0') : part)).join(':')
}
