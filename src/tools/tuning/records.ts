import { isColorText } from '../panel'

/** Two functions for a value that is stored in the game: one reads it, the other writes it, if it may be changed. */
export type Accessor<T = unknown> = readonly [read: () => T, write?: (value: T) => void]
type AnyAccessor = readonly [read: () => unknown, write?: (value: never) => void]

/** A record whose fields are stored elsewhere: reading or writing one accesses the game. */
export function live<Accessors extends Readonly<Record<string, AnyAccessor>>>(
  accessors: Accessors,
): { [Name in keyof Accessors]: ReturnType<Accessors[Name][0]> } {
  const record = {}
  for (const [name, [get, set]] of Object.entries(accessors)) {
    Object.defineProperty(record, name, { get, set, enumerable: true, configurable: true })
  }
  return record as ReturnType<typeof live<Accessors>>
}

/** Accessor for one field of an object. */
export const at = <Owner extends object, Name extends keyof Owner>(owner: Owner, name: Name): Accessor<Owner[Name]> => [
  () => owner[name],
  (value) => {
    owner[name] = value
  },
]

/** A record with all fields of an object that the game may replace. `changed` is called after each write. */
export function follow<Owner extends object>(owner: () => Owner, changed?: (name: keyof Owner) => void): Owner {
  const names = Object.keys(owner()) as (keyof Owner & string)[]
  const accessorOf = <Name extends keyof Owner>(name: Name): Accessor<Owner[Name]> => [
    () => owner()[name],
    (value) => {
      owner()[name] = value
      changed?.(name)
    },
  ]
  const accessors = names.map((name) => [name, accessorOf(name)])
  return live(Object.fromEntries(accessors)) as Owner
}

/** A copy of the current values, independent of the game. */
export const copyOf = <Values>(record: Values): Values => JSON.parse(JSON.stringify(record))

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Writes values into a record, in the order of the record. Skips names that the record lacks, and equal values. */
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

/**
 * Describes the first value whose type doesn't fit the record. Null when all fit. Names that the record lacks are
 * ignored.
 */
export function findFault(record: object, values: unknown, path: string): string | null {
  if (!isRecord(values) || Array.isArray(values) !== Array.isArray(record)) return `${path} is no record`
  for (const name of Object.keys(record)) {
    if (!Object.hasOwn(values, name)) continue
    const value = Reflect.get(values, name)
    if (value === null && name.endsWith('Hdr')) continue // the same colour is also there as text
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
