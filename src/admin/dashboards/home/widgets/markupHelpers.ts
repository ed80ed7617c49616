import { toDate, type DateValue } from '@/common/format/dates'
import { titlecase } from '@/common/format/wording'
import { assertHarmless, toText } from '@/common/markup/values'

/** What markup may call while it is drawn, since none of it changes anything. */
export const HELPERS = {
  in_array: (value: unknown, list: unknown) => Array.isArray(list) && list.includes(value),
  replaceDash: (text: unknown) => toText(text).replaceAll('_', ' '),
  capital_letter: (text: unknown) => toText(text).split(' ').map(titlecase).join(' '),
  getWoObjFromArr: (list: unknown) => list,
  isAfterDueDate: (item?: { 'Due Date'?: DateValue }) => Number(toDate(item?.['Due Date'])) < Date.now() || undefined,
  /** Each key and value is checked after parsing, since JSON escapes could hide a name that markup may not use. */
  parJson: (text: unknown): unknown =>
    typeof text === 'string' && text
      ? JSON.parse(text, (key, value) => (assertHarmless(key), assertHarmless(value)))
      : text,
}
