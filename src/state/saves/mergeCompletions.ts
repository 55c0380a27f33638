import type { CompletedCities, CompletionRecord } from '@/core/cityCatalogue'

/** The best of both: the shorter times, the later dates. Merging again changes nothing. */
export function mergeCompletions(a: CompletedCities, b: CompletedCities): CompletedCities {
  const merged = { ...a }
  for (const [city, record] of Object.entries(b)) merged[city] = mergeRecords(a[city], record)
  return merged
}

function mergeRecords(a: CompletionRecord = {}, b: CompletionRecord = {}): CompletionRecord {
  const merged = { ...a }
  for (const [name, value] of Object.entries(b) as [keyof CompletionRecord, number][]) {
    const better = name === 'completedAt' || name === 'datesCompletedAt' ? Math.max : Math.min
    if (value) merged[name] = better(value, a[name] || value) // a 0 is a missing time
  }
  return merged
}
