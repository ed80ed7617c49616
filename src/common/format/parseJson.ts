/**
 * Parses a record or a list that a reply contains as JSON text. Some services add backslashes to the text, and some
 * send the value already parsed. Returns undefined for anything else.
 */
export function parseJsonObject<T extends object>(value: unknown): T | undefined {
  return typeof value === 'string'
    ? (tryParseJson<T>(value) ?? tryParseJson<T>(value.replaceAll('\\', '')))
    : asObject<T>(value)
}

/**
 * Like `parseJsonObject`, for a list. Also accepts a record with numbers as keys, `{ "0": …, "2": … }`, which services
 * may send after an entry was removed. Returns an empty list for anything else.
 */
export function parseJsonList<Entry>(value: readonly Entry[] | null | undefined): Entry[]
export function parseJsonList<Entry>(value: unknown): Entry[]
export function parseJsonList(value: unknown): unknown[] {
  const entries = Object.entries(parseJsonObject(value) ?? {})
  return entries.flatMap(([key, entry]) => (/^\d+$/.test(key) && entry != null ? [entry] : []))
}

export function parseListOrSingleValue<Entry>(value: readonly Entry[] | Entry | null | undefined): Entry[]
export function parseListOrSingleValue(value: unknown): unknown[] {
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
