import type { CompletedCities, CompletionRecord } from '@/core/cityCatalogue'

/** Merges completions: the shorter times and the later dates. Merging the same again changes nothing. */
export function mergeCompletions(a: CompletedCities, b: CompletedCities): CompletedCities {
  const merged = { ...a }
  for (const [city, record] of Object.entries(b)) merged[city] = mergeRecords(a[city], record)
  return merged
}

function mergeRecords(a: CompletionRecord = {}, b: CompletionRecord = {}): CompletionRecord {
  const merged = { ...a }
  for (const [name, value] of Object.entries(b) as [keyof CompletionRecord, number][]) {
    const better = name === 'completedAt' || name === 'datesCompletedAt' ? Math.max : Math.min
    if (value) merged[name] = better(value, a[name] || value) // 0 means that there is no time
  }
  return merged
}
