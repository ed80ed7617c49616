const KEY_PREFIX = 'app-'

export function readStoredJson(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}

/**
 * A value in `localStorage` that is removed when the session ends. Example: `createStoredValue<string>('activeTab')`.
 */
export function createStoredValue<T>(name: string) {
  return {
    get: () => readStoredJson(KEY_PREFIX + name) as T | undefined,
    set: (value: T) => localStorage.setItem(KEY_PREFIX + name, JSON.stringify(value)),
    remove: () => localStorage.removeItem(KEY_PREFIX + name),
  }
}

/** Removes only the values of `createStoredValue`. Other keys, such as the chosen language, stay. */
export function removeStoredValues(): void {
  for (const key of Object.keys(localStorage)) if (key.startsWith(KEY_PREFIX)) localStorage.removeItem(key)
}

/** Remembers the current values. The returned function restores those that have been removed since. */
export function backUpStoredValues(): () => void {
  const storedEntries = Object.entries(localStorage).filter(([key]) => key.startsWith(KEY_PREFIX))
  return () => storedEntries.forEach(([key, value]) => localStorage.getItem(key) ?? localStorage.setItem(key, value))
}
