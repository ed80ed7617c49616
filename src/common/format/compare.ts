const collator = new Intl.Collator(undefined, { numeric: true })

/** For sorting. Amounts often come as texts; unit A-9 belongs before A-10. */
export function compareValues(one: unknown, other: unknown): number {
  const difference = one === '' || other === '' ? NaN : Number(one) - Number(other)
  return isNaN(difference) ? collator.compare(String(one), String(other)) : difference
}
