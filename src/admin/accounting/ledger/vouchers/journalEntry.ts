// The form of a journal voucher, and the lines that it becomes.
import type { Account } from '@/admin/books/account'
import { roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Fields } from '@/common/ui/inputs/fields'
import { activeAccountChoices } from '../chart'
import type { Leg, Legs } from './voucher'

export interface Sides {
  debit?: number
  credit?: number
}

export interface EntryRow extends Sides {
  account_id?: number
}

export const GST_PARTS = ['SGST', 'CGST', 'IGST'] as const

export type GstAmounts = Record<(typeof GST_PARTS)[number], Sides>

export const blankHeader = (date_time = '') => ({ date_time, reference_no: '', remarks: '', gstin: '' })

export const blankRows = (): EntryRow[] => Array.from({ length: 5 }, () => ({}))

export const blankGst = (): GstAmounts => ({ SGST: {}, CGST: {}, IGST: {} })

/**
 * Each line is in whole paise, so that the totals that are compared are those that get posted. A row needs an amount
 * above 0; a tax may be taken back with one below.
 */
export function linesOf(rows: readonly EntryRow[], gst: GstAmounts | undefined, taxAccounts: readonly Account[]): Legs {
  function side(name: keyof Sides): Leg[] {
    const typed = rows.map((row) => ({ id: row.account_id, amount: roundAmount(row[name]) }))
    const taxes = taxAccounts.map((tax) => ({
      id: tax.id,
      amount: roundAmount(gst?.[tax.name as keyof GstAmounts]?.[name]),
    }))
    return [...typed.filter(({ amount }) => amount > 0), ...taxes.filter(({ amount }) => amount)]
  }
  return { credits: side('credit'), debits: side('debit') }
}

export const runningTotal = (rows: readonly Sides[], side: keyof Sides) =>
  sumAmounts(rows.map((row) => roundAmount(row[side])))

/** Any account but the one that the money comes from. */
const accountsBesides = ({ from }: Record<string, unknown>) =>
  activeAccountChoices().filter(({ value }) => value !== from)

export const TRANSFER_FIELDS = {
  from: { type: 'search', label: LANG.FROM, choices: activeAccountChoices, required: LANG.TRANSFER_FIELDS_MANDATORY },
  to: { type: 'search', label: LANG.TO, choices: accountsBesides, required: LANG.TRANSFER_FIELDS_MANDATORY },
  date_time: { type: 'date', label: LANG.TRANSACTION_DATE, required: LANG.TRANSFER_FIELDS_MANDATORY },
  amount: { type: 'amount', label: LANG.AMOUNT },
  remarks: { type: 'lines', label: LANG.NARRATION, rows: 2 },
} satisfies Fields
