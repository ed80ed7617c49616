const collator = new Intl.Collator(undefined, { numeric: true })

/** For sorting. Compares numbers in texts by their value: "9" comes before "10", and unit A-9 before A-10. */
export function compareValues(first: unknown, second: unknown): number {
  const difference = first === '' || second === '' ? NaN : Number(first) - Number(second)
  return isNaN(difference) ? collator.compare(String(first), String(second)) : difference
}
