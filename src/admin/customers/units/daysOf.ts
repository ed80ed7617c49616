import { getYMD } from '@/common/format/calendarDays'
import type { Fields } from '@/common/ui/inputs/fields'

/** The values of a form's date fields as plain days: the service sends some with a time. */
export function daysOf(record: object, fields: object): object {
  const days = datesIn(fields).map((name) => [name, getYMD(Reflect.get(record, name))])
  return Object.fromEntries(days.filter(([, day]) => day))
}

/** The date fields that were emptied, as null: the empty text is no day. */
export const emptiedDays = (record: object, fields: object): object =>
  Object.fromEntries(datesIn(fields).flatMap((name) => (Reflect.get(record, name) === '' ? [[name, null]] : [])))

const datesIn = (fields: object) =>
  Object.entries(fields as Fields).flatMap(([name, { type }]) => (type === 'date' ? name : []))
