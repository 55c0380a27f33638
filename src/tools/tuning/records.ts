import { isColorText } from '../panel'

/** How a value that lives in the game is asked for, each time anew, and how it is changed. */
export type Place<T = unknown> = readonly [read: () => T, write?: (value: T) => void]
type AnyPlace = readonly [read: () => unknown, write?: (value: never) => void]

/** A record like any other, whose fields live elsewhere: whoever writes one changes the game at once. */
export function live<Places extends Readonly<Record<string, AnyPlace>>>(
  places: Places,
): { [Name in keyof Places]: ReturnType<Places[Name][0]> } {
  const record = {}
  for (const [name, [get, set]] of Object.entries(places)) {
    Object.defineProperty(record, name, { get, set, enumerable: true, configurable: true })
  }
  return record as ReturnType<typeof live<Places>>
}

/** A field of an object. */
export const at = <Owner extends object, Name extends keyof Owner>(owner: Owner, name: Name): Place<Owner[Name]> => [
  () => owner[name],
  (value) => {
    owner[name] = value
  },
]

/** All fields of an object that the game may replace, with something to be done after each change. */
export function follow<Owner extends object>(owner: () => Owner, changed?: (name: keyof Owner) => void): Owner {
  const names = Object.keys(owner()) as (keyof Owner & string)[]
  const placeOf = <Name extends keyof Owner>(name: Name): Place<Owner[Name]> => [
    () => owner()[name],
    (value) => {
      owner()[name] = value
      changed?.(name)
    },
  ]
  const places = names.map((name) => [name, placeOf(name)])
  return live(Object.fromEntries(places)) as Owner
}

/** As it is now, free of the game. */
export const copyOf = <Values>(record: Values): Values => JSON.parse(JSON.stringify(record))

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null

/** In the record's own order, whatever that of the values. What it lacks is passed over, and what is so already. */
export function writeInto(record: object, values: object): void {
  for (const name of Object.keys(record)) {
    if (!Object.hasOwn(values, name)) continue
    const held = Reflect.get(record, name)
    const value = Reflect.get(values, name)
    if (value === null) continue
    if (isRecord(held)) writeInto(held, value)
    else if (held !== value) Reflect.set(record, name, value)
  }
}

/** What in `values` would break `record`, if anything. Names that the record lacks do no harm. */
export function findFault(record: object, values: unknown, path: string): string | null {
  if (!isRecord(values) || Array.isArray(values) !== Array.isArray(record)) return `${path} is no record`
  for (const name of Object.keys(record)) {
    if (!Object.hasOwn(values, name)) continue
    const value = Reflect.get(values, name)
    if (value === null && name.endsWith('Hdr')) continue // the colour stands beside it as a text
    const held = Reflect.get(record, name)
    const fault = isRecord(held)
      ? findFault(held, value, `${path}.${name}`)
      : isLike(held, value)
        ? null
        : `${path}.${name} is ${JSON.stringify(value)}`
    if (fault) return fault
  }
  return null
}

function isLike(held: unknown, value: unknown): boolean {
  if (typeof value !== typeof held) return false
  return typeof value === 'number' ? Number.isFinite(value) : !isColorText(held) || isColorText(value)
}
