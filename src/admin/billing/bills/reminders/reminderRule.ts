import { activeColumn } from '@/admin/blocks/activeColumn'
import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { getPlanChoices, getPlanName } from '@/admin/books/usablePlans'
import { formatTime } from '@/common/format/calendarDays'
import { formatServerTime } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { parseAmount, type Amount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { getPlanId } from '@/common/society/plan'
import type { Flag } from '@/common/society/records'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import { createColumnsFromRows } from '@/common/ui/lists/columnsFromRows'

export const REMINDER_TYPE = 'AUTO_REMINDER_DUE'

/** A rule for automatic reminders of unpaid bills. */
export interface ReminderRule {
  id: number
  name?: string | null
  bill_type?: number | string | null
  /** Counted from the bill's due date. A negative number means before it. */
  days: number | string
  time?: string | null
  /** Residents who owe less than this get no reminder. */
  threshold_amount?: Amount
  status: Flag
}

/** One sent reminder. `data` is JSON text. */
export interface ReminderLog {
  created_at?: string | null
  data?: unknown
}

const DEFAULT_TIME = '09:00'

/** The times at which a reminder can be sent: the full hours from 08:00 to 22:00. */
const dueReminder = Array.from({ length: 15 }, (_, n) => {
  const value = `${String(8 + n).padStart(2, '0')}:00`
  return { value, label: formatTime(value) }
})

const DIRECTION_CHOICES = [
  { value: 'before', label: LANG.BEFORE_DUE_DATE },
  { value: 'after', label: LANG.AFTER_DUE_DATE },
]

export function createReminderFields(rule?: ReminderRule) {
  const time = rule?.time?.slice(0, 5) || DEFAULT_TIME
  const direction = rule && parseAmount(rule.days) >= 0 ? 'after' : 'before'
  return {
    name: { type: 'text', label: LANG.NAME, initialValue: rule?.name ?? '', required: true },
    bill_type: {
      type: 'choice',
      label: LANG.BILL_PLAN,
      choices: [{ value: 0, label: LANG.ALL }, ...getPlanChoices()],
      initialValue: getPlanId(rule?.bill_type) ?? 0,
    },
    days: {
      type: 'number',
      label: LANG.DAYS,
      min: 0,
      initialValue: rule && Math.abs(parseAmount(rule.days)),
      required: true,
    },
    beforAfter: { type: 'choice', label: LANG.SEND, choices: DIRECTION_CHOICES, initialValue: direction },
    time: { type: 'choice', label: LANG.TIME, choices: addChoiceIfMissing(dueReminder, time), initialValue: time },
    threshold_amount: { type: 'amount', label: LANG.MIN_DUE_AMT, min: 0, initialValue: rule?.threshold_amount ?? 1 },
  } as const satisfies Fields
}

export type ReminderForm = Answers<ReturnType<typeof createReminderFields>>

export function createReminderBody(form: ReminderForm, rule?: ReminderRule) {
  const days = Math.abs(parseAmount(form.days))
  const newRule = { type: REMINDER_TYPE, field: 'AUTO_REMINDER_BILL_DUE_DATE', status: 1 }
  return {
    ...(rule ?? newRule),
    ...form,
    bill_type: getPlanId(form.bill_type) ?? null,
    days: form.beforAfter === 'before' ? 0 - days : days,
    time: form.time || DEFAULT_TIME,
    threshold_amount: form.threshold_amount || 1,
  }
}

function formatReminderDays(rule: ReminderRule): string {
  const days = parseAmount(rule.days)
  if (!days) return LANG.INT_ON_BILL_DUE_DATE
  return `${insertValues(LANG.SPAN_DAYS, { count: Math.abs(days) })} ${days < 0 ? LANG.BEFORE : LANG.AFTER}`
}

export const RULE_COLUMNS: Column<ReminderRule>[] = [
  { key: 'name', label: LANG.NAME, text: ({ name, id }) => name || `#${id}` },
  { key: 'plan', label: LANG.BILL_PLAN, text: (rule) => getPlanName(rule.bill_type) || LANG.ALL },
  { key: 'days', label: LANG.DAYS, text: formatReminderDays, sort: ({ days }) => parseAmount(days) },
  { key: 'time', label: LANG.TIME, text: ({ time }) => formatTime(time) },
  amountColumn('threshold_amount', LANG.MIN_DUE_AMT),
  activeColumn('status'),
]

const openlogData = ({ created_at, data }: ReminderLog) => ({ created_at, ...parseJsonObject(data) })

/** The service decides which details a log contains, so each detail gets a column with the service's name for it. */
export function createLogTable(logs: readonly ReminderLog[]) {
  const rows = logs.map(openlogData)
  return {
    rows,
    columns: [dateColumn('created_at', LANG.DATE, formatServerTime), ...createColumnsFromRows(rows, ['created_at'])],
  }
}
