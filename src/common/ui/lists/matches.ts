import { plainPhone } from '@/common/format/plainPhone'

/** Dates and amounts are shown with blanks that do not break and with commas, which nobody types. */
const plain = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replace(/(\d),(?=\d)/g, '$1')
    .toLowerCase()

/** Whether the text occurs in a value, or anywhere inside a record, whatever its case. */
export function matches(value: unknown, search: string): boolean {
  const wanted = plain(search).trim()
  const phone = plainPhone(wanted)
  const texts = /^\d{10}$/.test(phone) ? [wanted, phone] : [wanted]
  const holds = (part: unknown): boolean => {
    if (part && typeof part === 'object') return Object.values(part).some(holds)
    const text = plain(String(part ?? ''))
    return texts.some((one) => text.includes(one))
  }
  return !wanted || holds(value)
}
