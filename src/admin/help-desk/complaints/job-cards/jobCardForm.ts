import { getYMD } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber, type FieldsOf } from '@/common/ui/inputs/fields'
import type { JobCard } from './jobCard'
import { withSeconds } from './newJobCard'

export const START_FIELDS = {
  date: { type: 'date', label: LANG.JOBCARD_START_DATE },
  time: { type: 'time', label: LANG.START_TIME },
} as const

export const editsOf = (card: JobCard) => ({
  start_d: getYMD(card.start_time),
  start_t: formatDate(card.start_time, 'HH:mm'),
  end_d: getYMD(card.end_time),
  end_t: formatDate(card.end_time, 'HH:mm'),
  labour_hour: parseNumber(card.labour_hour),
  charge: parseNumber(card.charge),
  action_taken: card.action_taken ?? '',
})

export type Edits = ReturnType<typeof editsOf>

export const EDIT_FIELDS: FieldsOf<Edits> = {
  start_d: { type: 'date', label: LANG.START_DATE },
  start_t: { type: 'time', label: LANG.START_TIME },
  end_d: { type: 'date', label: LANG.END_DATE },
  end_t: { type: 'time', label: LANG.END_TIME },
  labour_hour: { type: 'number', label: LANG.LABOUR_HOUR, min: 0 },
  charge: { type: 'amount', label: LANG.CHARGE, min: 0 },
  action_taken: { type: 'lines', label: LANG.ACTION_TAKEN },
}

export const editChecks = ({ start_d, end_d }: Edits): Check[] => [
  [end_d && end_d < start_d, LANG.END_DATE_SHOULD_NOT_BE_LESS_THAN_START_DATE, 'end_d'],
  [end_d > today(), LANG.JOBCARD_CAN_NOT_BE_CLOSED_IN_FUTURE_DATE, 'end_d'],
]

/** A charge that was not changed keeps its tax, which may be of an earlier percentage. */
export const applyTax = (card: JobCard, { charge }: Edits, percentage: Amount): Amount =>
  charge === parseNumber(card.charge) ? card.tax : roundAmount((parseAmount(charge) * parseAmount(percentage)) / 100)

/** A time that was not changed keeps its seconds. */
function timeOf(typed: string, stored?: string | null): string | undefined {
  const before = formatDate(stored, 'HH:mm:ss')
  return typed ? (before.startsWith(typed) ? before : withSeconds(typed)) : undefined
}

/** Null takes a stored day or time away. A card that had none is sent without. */
const orNone = (typed: string | undefined, stored?: string | null) => typed || (stored ? null : undefined)

export function updatedCard(card: JobCard, edits: Edits, percentage: Amount) {
  const tax = applyTax(card, edits, percentage)
  return {
    ...card,
    ...undefinedToNull(edits),
    start_d: orNone(edits.start_d, card.start_time),
    end_d: orNone(edits.end_d, card.end_time),
    start_t: orNone(timeOf(edits.start_t, card.start_time), card.start_time),
    end_t: orNone(timeOf(edits.end_t, card.end_time), card.end_time),
    tax,
    total_amount: edits.charge === parseNumber(card.charge) ? card.total_amount : sumAmounts([edits.charge, tax]),
  }
}
