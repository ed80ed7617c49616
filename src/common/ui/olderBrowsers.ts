// What Chromium lacks before 110, and Safari before 16.
const COPIES = {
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

for (const [name, value] of Object.entries(COPIES)) {
  // Not enumerable, or it would turn up in every `for … in` over a list.
  if (!(name in Array.prototype)) {
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
  }
}
