// Adds methods of lists that Chromium lacks before version 110, and Safari before version 16.
const MISSING_METHODS = {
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

for (const [name, value] of Object.entries(MISSING_METHODS)) {
  // Not enumerable, otherwise the method would appear in every `for … in` over a list.
  if (!(name in Array.prototype)) {
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
  }
}
