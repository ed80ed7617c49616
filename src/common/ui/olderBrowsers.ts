// Adds array methods that are missing in Chromium before version 110 and in Safari before version 16.
const ARRAY_POLYFILLS = {
  toReversed<T>(this: T[]) {
    return [...this].reverse()
  },
  toSorted<T>(this: T[], compare?: (one: T, other: T) => number) {
    return [...this].sort(compare)
  },
  toSpliced<T>(this: T[], ...change: [start: number, count: number, ...added: T[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
}

for (const [name, value] of Object.entries(ARRAY_POLYFILLS)) {
  // Not enumerable, otherwise the method would appear in every `for … in` over an array.
  if (!(name in Array.prototype)) {
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
  }
}
