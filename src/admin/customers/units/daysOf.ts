import { getYMD } from '@/common/format/calendarDays'
import type { Fields } from '@/common/ui/inputs/fields'

/** The values of a form's date fields as plain days: the service sends some with a time. */
export function getPlainDates(record: object, fields: object): object {
  const dates = getDateFieldNames(fields).map((name) => [name, getYMD(Reflect.get(record, name))])
  return Object.fromEntries(dates.filter(([, day]) => day))
}

/** The date fields that were emptied, as null: the empty text is no day. */
export const getClearedDates = (record: object, fields: object): object =>
  Object.fromEntries(
    getDateFieldNames(fields).flatMap((name) => (Reflect.get(record, name) === '' ? [[name, null]] : [])),
  )

const getDateFieldNames = (fields: object) =>
  Object.entries(fields as Fields).flatMap(([name, { type }]) => (type === 'date' ? name : []))
