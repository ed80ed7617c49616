import { toDate, type When } from '@/common/format/dates'
import { titlecase } from '@/common/format/wording'
import { harmless, textOf } from '@/common/markup/values'

/** What markup may call while it is drawn, since none of it changes anything. */
export const HELPERS = {
  in_array: (value: unknown, list: unknown) => Array.isArray(list) && list.includes(value),
  replaceDash: (text: unknown) => textOf(text).replaceAll('_', ' '),
  capital_letter: (text: unknown) => textOf(text).split(' ').map(titlecase).join(' '),
  getWoObjFromArr: (list: unknown) => list,
  isAfterDueDate: (item?: { 'Due Date'?: When }) => Number(toDate(item?.['Due Date'])) < Date.now() || undefined,
  /** Each key and value is checked after parsing, since JSON escapes could hide a name that markup may not use. */
  parJson: (text: unknown): unknown =>
    typeof text === 'string' && text ? JSON.parse(text, (key, value) => (harmless(key), harmless(value))) : text,
}
