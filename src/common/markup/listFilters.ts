// The filters that sort and search a list. They read its items as markup does, or they would find what it cannot see.
import { compareValues } from '../format/compare'
import { entriesOf, isRecord, itemsOf, toSafeKey, getMember, toText } from './values'

/** By a field, such as 'name', '-date' (the latest first) or 'unit.no', or by several. What has no value comes last. */
export function orderBy(list: unknown[], fields: unknown = '', isReversed?: unknown): unknown[] {
  const keys = [fields].flat().map((field) => {
    const [, sign, path] = /^([+-]?)(.*)/.exec(toText(field))!
    const direction = (sign === '-') === Boolean(isReversed) ? 1 : -1
    return { path: path!.split('.').filter(Boolean).map(toSafeKey), direction }
  })
  return list
    .map((item) => ({ item, values: keys.map(({ path }) => toText(path.reduce(getMember, item))) }))
    .sort((one, other) => {
      const orders = keys.map(({ direction }, at) => {
        const [first, second] = [one.values[at]!, other.values[at]!]
        return Number(!first) - Number(!second) || direction * compareValues(first, second)
      })
      return orders.find(Boolean) ?? 0
    })
    .map(({ item }) => item)
}

/**
 * The items that hold a text, in whatever letter case, or in each field of `{ status: 'Open' }` its own. A "!" before a
 * text turns it round. With `isExact`, a value must be the whole text.
 */
export function filter(list: unknown[], wanted: unknown, isExact = false): unknown[] {
  const holds = (value: unknown, text: string): boolean => {
    if (isRecord(value) || Array.isArray(value)) return itemsOf(value).some((inner) => holds(inner, text))
    return isExact ? toText(value) === text : toText(value).toLowerCase().includes(text.toLowerCase())
  }
  const passes = (value: unknown, wanted: unknown): boolean => {
    if (isRecord(wanted)) {
      return entriesOf(wanted).every(([key, inner]) => passes(key === '$' ? value : getMember(value, `${key}`), inner))
    }
    const text = toText(wanted)
    if (wanted == null || (!text && !isExact)) return wanted === null ? value == null : true
    return text.startsWith('!') ? !holds(value, text.slice(1)) : holds(value, text)
  }
  return list.filter((item) => passes(item, wanted))
}

/** Such as "(a+)+", whose test takes twice as long with each letter of a text. */
const REPEATS_A_CHOICE = /[*+?|}].*\)[*+{]/s
const MOST_STEPS = 1e8

/** A test cannot be stopped once it runs, so a pattern that might take seconds is refused. */
export function containsRegex(list: unknown[], pattern: unknown): boolean {
  const source = toText(pattern)
  const texts = list.map(toText)
  const repeats = source.match(/[*+?{]|\\[\dk]/g)?.length ?? 0
  const groups = source.split('(').length - 1
  const steps = texts.reduce((sum, { length }) => sum + length ** (repeats + 1), 0) * source.length ** groups
  if (REPEATS_A_CHOICE.test(source) || steps > MOST_STEPS) throw new Error('A pattern that may take long is refused.')
  return Boolean(source) && texts.some((text) => new RegExp(source).test(text))
}
