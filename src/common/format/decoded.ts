/**
 * A record or list that travels as JSON text inside a reply, at times with stray backslashes, at times decoded
 * already. Undefined when it is none.
 */
export function parseJsonObject<T extends object>(value: unknown): T | undefined {
  return typeof value === 'string'
    ? (tryParseJson<T>(value) ?? tryParseJson<T>(value.replaceAll('\\', '')))
    : asObject<T>(value)
}

/**
 * The same for a list inside a reply: empty when it is none. One that has lost an entry comes as a record of numbers,
 * `{ "0": …, "2": … }`.
 */
export function parseJsonList<Entry>(value: readonly Entry[] | null | undefined): Entry[]
export function parseJsonList<Entry>(value: unknown): Entry[]
export function parseJsonList(value: unknown): unknown[] {
  const entries = Object.entries(parseJsonObject(value) ?? {})
  return entries.flatMap(([key, entry]) => (/^\d+$/.test(key) && entry != null ? [entry] : []))
}

/** For a field that may also hold a single entry as it is. */
export function parseListOrSingle<Entry>(value: readonly Entry[] | Entry | null | undefined): Entry[]
export function parseListOrSingle(value: unknown): unknown[] {
  if (parseJsonObject(value)) return parseJsonList(value)
  return value == null || value === '' ? [] : [value]
}

const asObject = <T>(value: unknown) => (value && typeof value === 'object' ? (value as T) : undefined)

function tryParseJson<T>(text: string): T | undefined {
  try {
    return asObject<T>(JSON.parse(text))
  } catch {
    return undefined
  }
}
