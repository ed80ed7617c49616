import { formatDate, type DateValue } from '@/common/format/dates'
import type { FieldType } from '@/vantix/records/form'

const isNumeric = (type: FieldType) => type === 'number' || type === 'currency'

/** The control for a field, and its text. An imported value that the proper control would hide shows as plain text. */
export function controlOf(type: FieldType, value: unknown): { type: string; text: string } {
  const text = String(value ?? '')
  if (isNumeric(type) && !isNaN(Number(text))) return { type: 'number', text }
  if (type !== 'date' && type !== 'datetime') return { type: 'text', text }

  const [control, pattern] = type === 'date' ? ['date', 'YYYY-MM-DD'] : ['datetime-local', 'YYYY-MM-DD[T]HH:mm']
  const date = /^\d{4}-/.test(text) ? formatDate(value as DateValue, pattern) : ''
  return date || !text ? { type: control, text: date } : { type: 'text', text }
}

/** An emptied number is the empty text: null would take the field off its record. */
export const valueOf = (type: FieldType, text: string) =>
  isNumeric(type) && text.trim() && !isNaN(Number(text)) ? Number(text) : text
