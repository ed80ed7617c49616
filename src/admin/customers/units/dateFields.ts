import { getYMD } from '@/common/format/calendarDays'
import type { Fields } from '@/common/ui/inputs/fields'

/** Returns the values of a form's date fields without the time that the service adds to some of them. */
export function getDatesWithoutTime(record: object, fields: object): object {
  const dates = getDateFieldNames(fields).map((name) => [name, getYMD(Reflect.get(record, name))])
  return Object.fromEntries(dates.filter(([, day]) => day))
}

/** Returns null for each date field that the person has cleared, because an empty text is not a valid date. */
export const getClearedDatesAsNull = (record: object, fields: object): object =>
  Object.fromEntries(
    getDateFieldNames(fields).flatMap((name) => (Reflect.get(record, name) === '' ? [[name, null]] : [])),
  )

const getDateFieldNames = (fields: object) =>
  Object.entries(fields as Fields).flatMap(([name, { type }]) => (type === 'date' ? name : []))
