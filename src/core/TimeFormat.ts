/** Seconds as "m:ss". Minutes go on past 59. */
export function formatTime(seconds: number): string {
  const rest = Math.floor(seconds % 60)
  return `${Math.floor(seconds / 60)}:${String(rest).padStart(2, '0')}`
}

/** Whole hours, minutes and seconds, for screens that lay them out themselves. */
export function formatPlayTime(seconds: number): { hours: number; minutes: number; seconds: number } {
  return {
    hours: Math.floor(seconds / 3600),
    minutes: Math.floor((seconds % 3600) / 60),
    seconds: Math.floor(seconds % 60),
  }
}

/** "1:02:03", "12:05". */
export function formatLongTime({ hours, minutes, seconds }: ReturnType<typeof formatPlayTime>): string {
  const parts = hours ? [hours, minutes, seconds] : [minutes, seconds]
  return parts.map((part, i) => (i ? String(part).padStart(2, '0') : part)).join(':')
}
