/*
 * Converts a job card into the values of its edit form and back into the body of an update. The
 * way back needs the stored card as well as the form, because the form shows less than the card
 * holds and because an emptied field must be told apart from one that never had a value. Tax and
 * total are derived here and can't be entered.
 */
import { getYMD } from '@/common/format/calendarDays'
import { formatDate, today } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber, type FieldsOf } from '@/common/ui/inputs/fields'
import type { JobCard } from './jobCard'
import { withSeconds } from './newJobCard'

export const START_TIME_FIELDS = {
  date: { type: 'date', label: LANG.JOBCARD_START_DATE },
  time: { type: 'time', label: LANG.START_TIME },
} as const

/**
 * Also serves as the baseline for finding edits, so the same card must give the same form each
 * time. Times lose their seconds here, and `getTimeWithSeconds` restores them.
 */
export const toJobCardForm = (card: JobCard) => ({
  start_d: getYMD(card.start_time),
  start_t: formatDate(card.start_time, 'HH:mm'),
  end_d: getYMD(card.end_time),
  end_t: formatDate(card.end_time, 'HH:mm'),
  labour_hour: parseNumber(card.labour_hour),
  charge: parseNumber(card.charge),
  action_taken: card.action_taken ?? '',
})

export type JobCardForm = ReturnType<typeof toJobCardForm>

export const JOB_CARD_FIELDS: FieldsOf<JobCardForm> = {
  start_d: { type: 'date', label: LANG.START_DATE },
  start_t: { type: 'time', label: LANG.START_TIME },
  end_d: { type: 'date', label: LANG.END_DATE },
  end_t: { type: 'time', label: LANG.END_TIME },
  labour_hour: { type: 'number', label: LANG.LABOUR_HOUR, min: 0 },
  charge: { type: 'amount', label: LANG.CHARGE, min: 0 },
  action_taken: { type: 'lines', label: LANG.ACTION_TAKEN },
}

/**
 * The dates are compared as text. An empty end date passes both checks, so a card can be saved
 * while its work is still open, and an end on the start day or today is accepted.
 */
export const createEditChecks = ({ start_d, end_d }: JobCardForm): Check[] => [
  [end_d && end_d < start_d, LANG.END_DATE_SHOULD_NOT_BE_LESS_THAN_START_DATE, 'end_d'],
  [end_d > today(), LANG.JOBCARD_CAN_NOT_BE_CLOSED_IN_FUTURE_DATE, 'end_d'],
]

/** An unchanged charge keeps its stored tax, because the percentage may have changed since the tax was stored. */
export const applyTax = (card: JobCard, { charge }: JobCardForm, percentage: Amount): Amount =>
  charge === parseNumber(card.charge) ? card.tax : roundAmount((parseAmount(charge) * parseAmount(percentage)) / 100)

/** An unchanged time keeps its stored seconds, which the form doesn't show. */
function getTimeWithSeconds(enteredTime: string, storedTime?: string | null): string | undefined {
  // With 14:07:09 stored, an entered 14:07 matches the beginning and stays 14:07:09, while 14:08
  // becomes 14:08:00.
  const storedTimeWithSeconds = formatDate(storedTime, 'HH:mm:ss')
  return enteredTime
    ? storedTimeWithSeconds.startsWith(enteredTime)
      ? storedTimeWithSeconds
      : withSeconds(enteredTime)
    : undefined
}

/** Returns null for an emptied field, so that the service deletes the stored value. */
const nullIfCleared = (entered: string | undefined, stored?: string | null) => entered || (stored ? null : undefined)

/**
 * The order of the spreads matters: the stored card supplies what the form lacks, such as
 * `doc_id`, the form overrides it, and the computed fields come last. A new charge of 500 at 18
 * percent gives a tax of 90 and a total of 590, while an unchanged charge keeps both stored
 * amounts.
 */
export function createUpdateBody(card: JobCard, form: JobCardForm, percentage: Amount) {
  const tax = applyTax(card, form, percentage)
  return {
    ...card,
    ...undefinedToNull(form),
    start_d: nullIfCleared(form.start_d, card.start_time),
    end_d: nullIfCleared(form.end_d, card.end_time),
    start_t: nullIfCleared(getTimeWithSeconds(form.start_t, card.start_time), card.start_time),
    end_t: nullIfCleared(getTimeWithSeconds(form.end_t, card.end_time), card.end_time),
    tax,
    total_amount: form.charge === parseNumber(card.charge) ? card.total_amount : sumAmounts([form.charge, tax]),
  }
}
