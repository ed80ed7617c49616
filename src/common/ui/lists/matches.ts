/** Dates and amounts are shown with blanks that do not break, which nobody types. */
const plain = (text: string) => text.replace(/\s+/g, ' ').toLowerCase()

/** Whether the text occurs in a value, or anywhere inside a record, whatever its case. */
export function matches(value: unknown, search: string): boolean {
  const wanted = plain(search).trim()
  const holds = (part: unknown): boolean =>
    part && typeof part === 'object' ? Object.values(part).some(holds) : plain(String(part ?? '')).includes(wanted)
  return !wanted || holds(value)
}
