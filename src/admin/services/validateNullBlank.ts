/** The keys of `rules` that the record leaves blank: missing, false, 0, an empty text or an empty list. */
export function validateNullBlank(record: object, rules: object): string[] {
  return Object.keys(rules).filter((key) => {
    const value: unknown = Reflect.get(record, key)
    return Array.isArray(value) ? !value.length : !value
  })
}
