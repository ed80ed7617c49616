import { getYMD } from '@/common/format/calendarDays'
import type { Fields } from '@/common/ui/inputs/fields'

/** The values of a form's date fields as plain days: the service sends some with a time. */
export function daysOf(record: object, fields: object): object {
  const days = Object.entries(fields as Fields)
    .filter(([, { type }]) => type === 'date')
    .map(([name]) => [name, getYMD(Reflect.get(record, name))])
  return Object.fromEntries(days.filter(([, day]) => day))
}
