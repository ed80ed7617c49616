import { toDate, type DateValue } from '@/common/format/dates'
import { titlecase } from '@/common/format/wording'
import { assertNoForbiddenNames, toText } from '@/common/markup/values'

/** Functions that stored HTML may call during rendering, because they change nothing. */
export const MARKUP_HELPERS = {
  in_array: (value: unknown, list: unknown) => Array.isArray(list) && list.includes(value),
  replaceDash: (text: unknown) => toText(text).replaceAll('_', ' '),
  capital_letter: (text: unknown) => toText(text).split(' ').map(titlecase).join(' '),
  getWoObjFromArr: (list: unknown) => list,
  isAfterDueDate: (item?: { 'Due Date'?: DateValue }) => Number(toDate(item?.['Due Date'])) < Date.now() || undefined,
  /** Dashboards may not use names such as `__proto__`. JSON escapes could hide them, so this checks the parsed text. */
  parJson: (text: unknown): unknown =>
    typeof text === 'string' && text
      ? JSON.parse(text, (key, value) => (assertNoForbiddenNames(key), assertNoForbiddenNames(value)))
      : text,
}
