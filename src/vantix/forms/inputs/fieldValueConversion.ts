import { formatDate, type DateValue } from '@/common/format/dates'
import type { FieldType } from '@/vantix/records/form'

const isNumeric = (type: FieldType) => type === 'number' || type === 'currency'

/** An imported value that the proper input can't show, such as "04/03/2025" for a date, gets a text input. */
export function getInputTypeAndText(type: FieldType, value: unknown): { type: string; text: string } {
  const text = String(value ?? '')
  if (isNumeric(type) && !isNaN(Number(text))) return { type: 'number', text }
  if (type !== 'date' && type !== 'datetime') return { type: 'text', text }

  const [inputType, pattern] = type === 'date' ? ['date', 'YYYY-MM-DD'] : ['datetime-local', 'YYYY-MM-DD[T]HH:mm']
  const date = /^\d{4}-/.test(text) ? formatDate(value as DateValue, pattern) : ''
  return date || !text ? { type: inputType, text: date } : { type: 'text', text }
}

/** An emptied number becomes an empty string, because null would remove the field from its record. */
export const parseFieldValue = (type: FieldType, text: string) =>
  isNumeric(type) && text.trim() && !isNaN(Number(text)) ? Number(text) : text
