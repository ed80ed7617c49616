/**
 * A record or list that travels as JSON text inside a reply, at times with stray backslashes, at times decoded
 * already. Undefined when it is none.
 */
export function decoded<T extends object>(value: unknown): T | undefined {
  return typeof value === 'string' ? (parsed<T>(value) ?? parsed<T>(value.replaceAll('\\', ''))) : objectOf<T>(value)
}

/** The same for a list: empty when it is none. */
export function decodedList<Entry>(value: unknown): Entry[] {
  const list = decoded(value)
  return Array.isArray(list) ? list.filter((entry) => entry != null) : []
}

const objectOf = <T>(value: unknown) => (value && typeof value === 'object' ? (value as T) : undefined)

function parsed<T>(text: string): T | undefined {
  try {
    return objectOf<T>(JSON.parse(text))
  } catch {
    return undefined
  }
}
