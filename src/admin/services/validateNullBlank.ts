/**
 * The keys of `rules` for which the record has no value. 0, false, an empty text and an empty list count as no value.
 */
export function validateNullBlank(record: object, rules: object): string[] {
  return Object.keys(rules).filter((key) => {
    const value: unknown = Reflect.get(record, key)
    return Array.isArray(value) ? !value.length : !value
  })
}
