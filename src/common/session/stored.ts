const PREFIX = 'app-'

export function readStoredJson(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}

/** A value that outlives the page but not the session: `stored<string>('activeTab').get()`. */
export function storedValue<T>(name: string) {
  return {
    get: () => readStoredJson(PREFIX + name) as T | undefined,
    set: (value: T) => localStorage.setItem(PREFIX + name, JSON.stringify(value)),
    remove: () => localStorage.removeItem(PREFIX + name),
  }
}

/** Plain keys, such as the chosen language, stay. */
export function removeStoredValues(): void {
  for (const key of Object.keys(localStorage)) if (key.startsWith(PREFIX)) localStorage.removeItem(key)
}

/** Holds on to what is stored now. The returned function puts back what has gone since. */
export function backUpStoredValues(): () => void {
  const held = Object.entries(localStorage).filter(([key]) => key.startsWith(PREFIX))
  return () => held.forEach(([key, value]) => localStorage.getItem(key) ?? localStorage.setItem(key, value))
}
