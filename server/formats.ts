import * as v from 'valibot'

export const json = v.pipe(v.string(), v.parseJson())

/** A name, key or token, as browsers and phones send them. */
export const word = v.pipe(v.string(), v.regex(/^[\w-]{1,64}$/))
