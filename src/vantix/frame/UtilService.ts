import { formatDate, toDate, type DateValue } from '@/common/format/dates'
import { roundAmount } from '@/common/format/money'
import { settings } from '@/common/settings'
import { parseRules, type FieldRule, type PPMField } from '../records/form'

type Values = Record<string, unknown>

/** Returns the names of required fields that are empty or 0. A field that `data` doesn't contain is ignored. */
export const checkRequiredFields = (required: readonly string[], data: Values): string[] =>
  Object.keys(data).filter((name) => required.includes(name) && !data[name])

/** Returns a copy of the record with the values that the field's rules compute, and without empty values. */
export function getFieldValues(field: Pick<PPMField, 'data'>, data: Values): Values {
  const values = { ...data }
  for (const rule of parseRules(field)) {
    if (rule.action === 'update:number') values[rule.what] = calculateNumber(rule, values)
    if (rule.action === 'update:date') values[rule.what] = evaluateDateFormula(rule, values)
  }
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value != null && value !== ''))
}

const OPERATORS: Record<string, (one: number, other: number) => number> = {
  '+': (one, other) => one + other,
  '-': (one, other) => one - other,
  '*': (one, other) => one * other,
  '/': (one, other) => one / other,
}

/** Calculates from left to right. Returns undefined if an operand is missing or after a division by zero. */
function calculateNumber({ how }: FieldRule, values: Values): number | undefined {
  const operators = how.flatMap((word) => OPERATORS[word] ?? [])
  const [first = NaN, ...others] = getOperands(how, values).map((value) => parseFloat(String(value)))
  const result = others.reduce((sum, operand, at) => operators[at]?.(sum, operand) ?? sum, first)
  return Number.isFinite(result) ? roundAmount(result, 6) : undefined
}

function evaluateDateFormula({ how }: FieldRule, values: Values): unknown {
  const operands = getOperands(how, values)
  if (!how.includes('-')) return operands[0]
  const [end, start] = operands.map((value) => toDate(value as DateValue))
  return end && start && Math.trunc((end.getTime() - start.getTime()) / 3_600_000)
}

const getOperands = (how: string[], values: Values) =>
  how.filter((word) => !OPERATORS[word]).map((name) => values[name])

/** Replaces the #PLACEHOLDERS# in an address. The values are encoded, so that they can't change its path. */
export function getUrl(template: string, data: Record<string, string | number>): string {
  return template.replace(/#(\w+)#/g, (placeholder, key: string) => {
    if (data[key] !== undefined) return encodeURIComponent(data[key])
    return key === 'METER_SRV' ? settings.MTR_SERV_SERVER_URL : placeholder
  })
}

const TIME_UNITS = [
  ['years', 365 * 86_400_000],
  ['months', 30 * 86_400_000],
  ['days', 86_400_000],
  ['hours', 3_600_000],
  ['minutes', 60_000],
  ['seconds', 1000],
  ['milliseconds', 1],
] as const

/** Returns the time from start to end in days, hours and other units. A year counts as 365 days, a month as 30. */
export function dateAndTimeDiff(start: DateValue, end: DateValue) {
  let remainingMs = Number(toDate(end)) - Number(toDate(start))
  const tat = {} as Record<(typeof TIME_UNITS)[number][0], number>
  for (const [unit, length] of TIME_UNITS) {
    tat[unit] = Math.trunc(remainingMs / length)
    remainingMs %= length
  }
  return { year: tat.years, month: tat.months, day: tat.days, hours: tat.hours, minute: tat.minutes, tat }
}

export const convertDateToTime = (date: DateValue) => formatDate(date, 'HH:mm')
