/** Whether the text occurs in a value, or anywhere inside a record, whatever its case. */
export function matches(value: unknown, search: string): boolean {
  const wanted = search.trim().toLowerCase()
  const holds = (part: unknown): boolean =>
    part && typeof part === 'object'
      ? Object.values(part).some(holds)
      : String(part ?? '')
          .toLowerCase()
          .includes(wanted)
  return !wanted || holds(value)
}
