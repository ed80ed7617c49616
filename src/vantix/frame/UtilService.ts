import { formatDate, toDate, type DateValue } from '@/common/format/dates'
import { roundAmount } from '@/common/format/money'
import { settings } from '@/common/settings'
import { parseRules, type FieldRule, type PPMField } from '../records/form'

type Values = Record<string, unknown>

/** The required fields that are left empty. One that the form does not hold at all is not asked for. */
export const checkRequiredFields = (required: readonly string[], data: Values): string[] =>
  Object.keys(data).filter((name) => required.includes(name) && !data[name])

/** A copy of the record with what the field's rules compute from it, and without its empty values. */
export function getFieldValues(field: Pick<PPMField, 'data'>, data: Values): Values {
  const values = { ...data }
  for (const rule of parseRules(field)) {
    if (rule.action === 'update:number') values[rule.what] = calculate(rule, values)
    if (rule.action === 'update:date') values[rule.what] = hoursBetween(rule, values)
  }
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value != null && value !== ''))
}

const OPERATORS: Record<string, (one: number, other: number) => number> = {
  '+': (one, other) => one + other,
  '-': (one, other) => one - other,
  '*': (one, other) => one * other,
  '/': (one, other) => one / other,
}

/** From left to right, to the millionth. Undefined while an operand is missing, and after a division by zero. */
function calculate({ how }: FieldRule, values: Values): number | undefined {
  const operators = how.flatMap((word) => OPERATORS[word] ?? [])
  const [first = NaN, ...others] = operandsOf(how, values).map((value) => parseFloat(String(value)))
  const result = others.reduce((sum, operand, at) => operators[at]?.(sum, operand) ?? sum, first)
  return Number.isFinite(result) ? roundAmount(result, 6) : undefined
}

function hoursBetween({ how }: FieldRule, values: Values): unknown {
  const operands = operandsOf(how, values)
  if (!how.includes('-')) return operands[0]
  const [end, start] = operands.map((value) => toDate(value as DateValue))
  return end && start && Math.trunc((end.getTime() - start.getTime()) / 3_600_000)
}

const operandsOf = (how: string[], values: Values) => how.filter((word) => !OPERATORS[word]).map((name) => values[name])

/** Fills the #PLACES# of a log book's address. Values are encoded, so that none can change where it leads. */
export function getUrl(template: string, data: Record<string, string | number>): string {
  return template.replace(/#(\w+)#/g, (place, key: string) => {
    if (data[key] !== undefined) return encodeURIComponent(data[key])
    return key === 'METER_SRV' ? settings.MTR_SERV_SERVER_URL : place
  })
}

const SPANS = [
  ['years', 365 * 86_400_000],
  ['months', 30 * 86_400_000],
  ['days', 86_400_000],
  ['hours', 3_600_000],
  ['minutes', 60_000],
  ['seconds', 1000],
  ['milliseconds', 1],
] as const

/** The time from start to end, broken down. A year counts 365 days, a month 30. */
export function dateAndTimeDiff(start: DateValue, end: DateValue) {
  let rest = Number(toDate(end)) - Number(toDate(start))
  const tat = {} as Record<(typeof SPANS)[number][0], number>
  for (const [unit, length] of SPANS) {
    tat[unit] = Math.trunc(rest / length)
    rest %= length
  }
  return { year: tat.years, month: tat.months, day: tat.days, hours: tat.hours, minute: tat.minutes, tat }
}

export const convertDateToTime = (date: DateValue) => formatDate(date, 'HH:mm')
