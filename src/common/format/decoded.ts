/**
 * A record or list that travels as JSON text inside a reply, at times with stray backslashes, at times decoded
 * already. Undefined when it is none.
 */
export function decoded<T extends object>(value: unknown): T | undefined {
  return typeof value === 'string' ? (parsed<T>(value) ?? parsed<T>(value.replaceAll('\\', ''))) : objectOf<T>(value)
}

/**
 * The same for a list inside a reply: empty when it is none. One that has lost an entry comes as a record of numbers,
 * `{ "0": …, "2": … }`.
 */
export function decodedList<Entry>(value: readonly Entry[] | null | undefined): Entry[]
export function decodedList<Entry>(value: unknown): Entry[]
export function decodedList(value: unknown): unknown[] {
  const entries = Object.entries(decoded(value) ?? {})
  return entries.flatMap(([key, entry]) => (/^\d+$/.test(key) && entry != null ? [entry] : []))
}

/** For a field that may also hold a single entry as it is. */
export function listOrOne<Entry>(value: readonly Entry[] | Entry | null | undefined): Entry[]
export function listOrOne(value: unknown): unknown[] {
  if (decoded(value)) return decodedList(value)
  return value == null || value === '' ? [] : [value]
}

const objectOf = <T>(value: unknown) => (value && typeof value === 'object' ? (value as T) : undefined)

function parsed<T>(text: string): T | undefined {
  try {
    return objectOf<T>(JSON.parse(text))
  } catch {
    return undefined
  }
}
