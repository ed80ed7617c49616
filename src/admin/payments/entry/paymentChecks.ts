import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Check } from '@/common/ui/inputs/checks'
import type { Draft } from './paymentBody'
import {
  isChequeOrDD,
  needsBankDetailsBySetting,
  isDebitOrCreditNote,
  needsInstrumentNumber,
  type PaymentEntry,
} from './paymentEntry'

export function createPaymentChecks(draft: Draft): Check[] {
  const { kind, entry, unit, amountsByPlan } = draft
  return [
    [globalCons.multipleBillType && !amountsByPlan && !entry.bill_type, LANG.PLEASE_SELECT_BILL_PLAN, 'bill_type'],
    [!unit?.flat_no, LANG.PLEASE_SELECT_UNIT_NO, 'unit'],
    [!entry.transaction_date_time, LANG.PLEASE_SELECT_TRANSCTION_DATE, 'transaction_date_time'],
    ...(isDebitOrCreditNote(kind) ? [] : createModeChecks(entry)),
    ...createAmountChecks(draft),
  ]
}

const createModeChecks = ({ mode, o_date, o_bank, o_number }: PaymentEntry): Check[] => [
  [!mode, LANG.SELECT_PAYMENT_MODE, 'mode'],
  [isChequeOrDD(mode) && !o_date, LANG.PLEASE_SELECT_CHEQUE_DATE, 'o_date'],
  [isChequeOrDD(mode) && !o_bank, LANG.PLEASE_SELECT_BANK, 'o_bank'],
  [needsInstrumentNumber(mode) && !o_number, LANG.PLEASE_ENTER_VALID_CHEQUE_DD_NUMBER, 'o_number'],
  [needsBankDetailsBySetting(mode) && !o_bank, LANG.PLEASE_SELECT_BANK_NAME, 'o_bank'],
]

export function createAmountChecks({ entry, chargeRows = [] }: Draft): Check[] {
  const paidAmount = parseAmount(entry.amount)
  const rowsExceed = (field: 'amt' | 'tax', total: number) =>
    chargeRows.length > 0 && sumAmounts([...chargeRows.map((row) => row[field]), -total]) > 0
  return [
    [
      paidAmount >= 0 && rowsExceed('amt', paidAmount),
      LANG.TOTAL_CHARGES_AMOUNT_SHOULD_BE_LESS_THAN_OR_EQUAL_TO_PAYMENT_AMOUNT,
      'amount',
    ],
    [
      entry.tax !== undefined && rowsExceed('tax', entry.tax),
      LANG.TOTAL_CHARGES_TAX_SHOULD_BE_LESS_THAN_OR_EQUAL_TO_PAYMENT_TAX,
      'tax',
    ],
    [paidAmount < 0, LANG.AMOUNT_MUST_NOT_BE_NEGATIVE, 'amount'],
  ]
}
