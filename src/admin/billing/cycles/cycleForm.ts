import { fullmonthyear, getYM, monthyear } from '@/common/format/billingMonths'
import { addnoofdays, getCLONEYM, getYMD, lastDayOfMonth } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { globalCons } from '@/common/society/globalCons'
import { undefinedToNull, stringifyJsonFields } from '@/common/society/jsonFields'
import { getPlanId, type PlanChoice } from '@/common/society/plan'
import { isFlagSet } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import { CYCLE_DATE_FIELDS, CYCLE_JSON_FIELDS, type Cycle } from '@/admin/books/cycle'
import { findPlan } from '@/admin/books/usablePlans'

/**
 * The periods for payments and meter readings. Each line has the period's key in `Cycle.service_cycle`, the form's
 * fields for the first and the last day, and the error if the last day is missing.
 */
const SERVICE_PERIODS = [
  ['PAYMENT', 'pmt_start_date', 'pmt_end_date', LANG.PAYMENT_START_AND_END_BOTH_DATES_ARE_MANDATORY],
  ['METER', 'mtr_start_date', 'mtr_end_date', LANG.METER_START_AND_END_BOTH_DATES_ARE_MANDATORY],
] as const

type ServicePeriodDates = Partial<Record<(typeof SERVICE_PERIODS)[number][1 | 2], string>>

/** A new cycle has no id yet. */
export type CycleWithOptionalId = Omit<Cycle, 'id'> & { id?: number }

/** `cycle` has the format of a month input, "YYYY-MM". */
export type CycleForm = CycleWithOptionalId & ServicePeriodDates & { cycle: string }

const DAY_MS = 86_400_000

/** Counts the first and the last day too. Returns 0 if a date is missing. */
export const findDaysBetweenDates = ({ start_date, end_date }: Pick<Cycle, 'start_date' | 'end_date'>) =>
  Math.round(Math.abs(Date.parse(end_date) - Date.parse(start_date)) / DAY_MS) + 1 || 0

export const updateDayCount = (form: CycleForm, previousForm: CycleForm): CycleForm =>
  form.start_date === previousForm.start_date && form.end_date === previousForm.end_date
    ? form
    : { ...form, no_of_days: findDaysBetweenDates(form) }

export const addDays = (date: string | undefined, days: number) => getYMD(addnoofdays(date, days))

export function toCycleForm(cycle: CycleWithOptionalId): CycleForm {
  const form: CycleForm = { ...cycle, cycle: getYM(monthyear(cycle.cycle)) }
  for (const [member, start, end] of SERVICE_PERIODS) {
    const { s, e } = cycle.service_cycle?.[member] ?? {}
    if (s) form[start] = s
    if (e) form[end] = e
  }
  return form
}

function getDefaultCycleDates(month: string) {
  const firstDay = month && `${month}-01`
  const lastDay = lastDayOfMonth(firstDay)
  return { start_date: firstDay, end_date: lastDay, bill_date: firstDay, bill_due_date: lastDay }
}

/**
 * A new cycle begins on the first day of its month and ends on the last. If the month changes, these dates change too,
 * but not those that the person has entered.
 */
export const updateDefaultCycleDates = (form: CycleForm, previousForm: CycleForm): CycleForm =>
  mergeChanges(
    { ...form, ...getDefaultCycleDates(form.cycle) },
    { ...form, ...getDefaultCycleDates(previousForm.cycle) },
    form,
  )

export function createCycleForm(plan?: PlanChoice): CycleForm {
  const cycle = getYM(today())
  const dates = getDefaultCycleDates(cycle)
  return {
    ...dates,
    active: 1,
    bill_type: getPlanId(plan),
    cycle,
    display_name: 'Monthly cycle',
    no_of_days: findDaysBetweenDates(dates),
    pmt_start_date: '',
    pmt_end_date: '',
    service_cycle: null,
  }
}

/**
 * Returns the form for the next cycle. Each date moves by the length of this cycle, in whole months. Only
 * `pmt_start_date` becomes the day after the previous `pmt_end_date`.
 */
export function createNextCycleForm(cycle: Cycle): CycleForm {
  const months = Math.round(findDaysBetweenDates(cycle) / 30)
  const moveToNextPeriod = (date?: string) => getCLONEYM(date, '-', months)
  const nextMonth = moveToNextPeriod(monthyear(cycle.cycle))
  const form = { ...toCycleForm(cycle), cycle: getYM(nextMonth), display_name: fullmonthyear(getYM(nextMonth, '')) }
  if (form.pmt_start_date) form.pmt_start_date = addDays(form.pmt_end_date, 1)
  for (const date of [...CYCLE_DATE_FIELDS, 'pmt_end_date', 'mtr_start_date', 'mtr_end_date'] as const) {
    if (form[date]) form[date] = moveToNextPeriod(form[date])
  }
  return { ...form, no_of_days: findDaysBetweenDates(form) }
}

export const hasServicePeriod = (form: CycleForm) => SERVICE_PERIODS.some(([, start, end]) => form[start] || form[end])

function createPeriodChecks(form: CycleForm): Check[] {
  const { start_date, end_date, bill_date, bill_due_date } = form
  const billsInAdvance = isFlagSet(findPlan(form.bill_type)?.custom_bill_config?.settings?.is_advance_bill)
  const requiredFields = ['cycle', ...CYCLE_DATE_FIELDS, 'no_of_days', 'active'] as const
  return [
    ...requiredFields.map((field): Check => [!form[field], LANG.ALL_FIELDS_ARE_MANDATORY, field]),
    [start_date > end_date, LANG.END_DATE_SHOULD__BE_GREATER_THAN_START_DATE, 'end_date'],
    [
      !billsInAdvance && bill_date < start_date,
      LANG.BILL_DATE_SHOULD__BE_GREATER_THAN_OR_EQUAL_TO_START_DATE,
      'bill_date',
    ],
    [bill_date > bill_due_date, LANG.BILL_DUE_DATE_SHOULD_BE__GREATER_THAN_OR_EQUAL_TO_BILL_DATE, 'bill_due_date'],
  ]
}

export const createCycleChecks = (form: CycleForm): Check[] => [
  [globalCons.multipleBillType && !form.bill_type, LANG.SELECT_BILL_PLAN, 'bill_type'],
  ...(form.id ? [] : createPeriodChecks(form)),
  ...SERVICE_PERIODS.map(([, start, end, text]): Check => [form[start] && !form[end], text, end]),
]

/** Converts the form's payment and meter dates back to `service_cycle`. */
export function formToCycle(form: CycleForm): CycleWithOptionalId {
  const cycle = { ...form, cycle: getYM(form.cycle, ''), active: Number(form.active) }
  const servicePeriods: Cycle['service_cycle'] = {}
  for (const [member, start, end] of SERVICE_PERIODS) {
    if (form[start] || form[end]) servicePeriods[member] = { s: form[start] ?? '', e: form[end] ?? '' }
    for (const field of [start, end]) if (form[field]) delete cycle[field]
  }
  return { ...cycle, service_cycle: hasServicePeriod(form) ? servicePeriods : null }
}

/** For a new cycle, the service expects days without a leading zero, such as "2024-06-1". */
export function createCycleBody(cycle: CycleWithOptionalId) {
  const formatRequestDate = (date: string) => (cycle.id ? getYMD(date) : date.replace(/-0(\d)$/, '-$1'))
  const dates = Object.fromEntries(CYCLE_DATE_FIELDS.map((date) => [date, formatRequestDate(cycle[date])]))
  const body = { ...stringifyJsonFields(cycle, CYCLE_JSON_FIELDS), ...dates }
  return cycle.id ? undefinedToNull(body) : body
}
