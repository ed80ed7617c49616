import { normalizePhone } from '@/common/format/plainPhone'

/** Dates and amounts are shown with blanks that do not break, which nobody types. */
const plain = (text: string) => text.replace(/\s+/g, ' ').toLowerCase()

/** Nor does everybody type the comma of "1,281.84". */
const ungrouped = (text: string) => text.replace(/(\d),(?=\d)/g, '$1')

/** Whether the text occurs in a value, or anywhere inside a record, whatever its case. */
export function containsText(value: unknown, search: string): boolean {
  const wanted = plain(search).trim()
  const number = normalizePhone(wanted)
  const phone = /^\d{10}$/.test(number) ? number : wanted
  const holds = (part: unknown): boolean => {
    if (part && typeof part === 'object') return Object.values(part).some(holds)
    const text = plain(String(part ?? ''))
    return text.includes(wanted) || text.includes(phone) || ungrouped(text).includes(wanted)
  }
  return !wanted || holds(value)
}
