// The form of a journal voucher, and the voucher lines that are created from it.
import type { Account } from '@/admin/books/account'
import { roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'
import { getActiveAccountChoices } from '../chartOfAccounts'
import type { VoucherLine, DebitsAndCredits } from './voucher'

export interface DebitCreditAmounts {
  debit?: number
  credit?: number
}

export interface JournalFormRow extends DebitCreditAmounts {
  account_id?: number
}

export const GST_TAXES = ['SGST', 'CGST', 'IGST'] as const

export type GstAmounts = Record<(typeof GST_TAXES)[number], DebitCreditAmounts>

export const createEmptyHeader = (date_time = '') => ({ date_time, reference_no: '', remarks: '', gstin: '' })

export const createEmptyRows = (): JournalFormRow[] => Array.from({ length: 5 }, () => ({}))

export const createEmptyGst = (): GstAmounts => ({ SGST: {}, CGST: {}, IGST: {} })

/**
 * The amounts are rounded to paise here, so that the totals are checked with the same amounts that are saved.
 * Rows are left out unless their amount is above 0. The amount of a tax may be negative, because that reverses a tax.
 */
export function createVoucherLines(
  rows: readonly JournalFormRow[],
  gst: GstAmounts | undefined,
  taxAccounts: readonly Account[],
): DebitsAndCredits {
  function createLinesOfSide(side: keyof DebitCreditAmounts): VoucherLine[] {
    const accountLines = rows.map((row) => ({ id: row.account_id, amount: roundAmount(row[side]) }))
    const taxLines = taxAccounts.map((tax) => ({
      id: tax.id,
      amount: roundAmount(gst?.[tax.name as keyof GstAmounts]?.[side]),
    }))
    return [...accountLines.filter(({ amount }) => amount > 0), ...taxLines.filter(({ amount }) => amount)]
  }
  return { credits: createLinesOfSide('credit'), debits: createLinesOfSide('debit') }
}

export const getRunningTotal = (rows: readonly DebitCreditAmounts[], side: keyof DebitCreditAmounts) =>
  sumAmounts(rows.map((row) => roundAmount(row[side])))

const getTargetAccountChoices = ({ from }: Record<string, unknown>) =>
  getActiveAccountChoices().filter(({ value }) => value !== from)

export const TRANSFER_FIELDS = {
  from: {
    type: 'search',
    label: LANG.FROM,
    choices: getActiveAccountChoices,
    required: LANG.TRANSFER_FIELDS_MANDATORY,
  },
  to: { type: 'search', label: LANG.TO, choices: getTargetAccountChoices, required: LANG.TRANSFER_FIELDS_MANDATORY },
  date_time: { type: 'date', label: LANG.TRANSACTION_DATE, required: LANG.TRANSFER_FIELDS_MANDATORY },
  amount: { type: 'amount', label: LANG.AMOUNT },
  remarks: { type: 'lines', label: LANG.NARRATION, rows: 2 },
} satisfies Fields
